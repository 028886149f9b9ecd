-- The papers of the three invoice formats. An office replaces them on its screen of invoice templates. Every file brings the
-- letterhead along, since it is read alone.

INSERT INTO QORSysWorkstationFiles (OSFileName, BinaryImage)
SELECT 'INVOICING TEMPLATE:' + FORMAT.Name + '.RPT', CONVERT(varbinary(max), FORMAT.Text + AROUND.Text)
FROM #Papers FORMAT, #Papers AROUND
WHERE FORMAT.Name IN ('INVOICE', 'INVDETL', 'INVSUMM') AND AROUND.Name = 'letterhead'
GO
