-- The papers of the three invoice formats, written as src/screens/papers describes. An office replaces them on its screen of invoice
-- templates. Every file brings the letterhead along, since it is read alone.

DECLARE @Around varchar(max)
SET @Around = '

paper Letterhead
  page 1
  footer
    text
      | ---
    unless IsCredit
      text 80 20>
        | ~ Please name {Number} with your payment. Thank you for your business. | ~ Page {page}
    when IsCredit
      text 80 20>
        | ~ This amount is credited to your account. Thank you for your business. | ~ Page {page}
  text 60 40>
    | # {InvoiceName} | # {DocumentKind}
  when InvoiceAddress1
    text
      | ~ {InvoiceAddress1}[, {InvoiceAddress2}]
      | ~ {InvoiceCSZ}
  unless InvoiceAddress1
    text
      | ~ {BranchAddress1}[, {BranchAddress2}]
      | ~ {BranchCity}[, {BranchStateCode}] {BranchPostalCode}
  when InvoicePhone
    text
      | ~ {InvoicePhone}[, Fax {InvoiceFax}]
  unless InvoicePhone
    text
      | ~ {BranchPhone:phone}
  text
    | ---
  text 56 18 26>
    | ~ Bill to | ~ {DocumentKind} number | * {Number}
    | * {Customer_Name} | ~ {DocumentKind} date | {InvoiceDate:date}
  when IsCredit
    text
      | {ContactName}
      | {Address1}[, {Address2}]
  unless IsCredit
    text 56 18 26>
      | {ContactName} | ~ Terms | {Terms}
      | {Address1}[, {Address2}] | ~ Due date | {DueDate:date}
  text 56 44>
    | {City}[, {StateCode}][ {PostalCode}] | * [{InvoiceField1}][, {InvoiceField2}][, {InvoiceField3}]
  text
    |
  header
    text 60 40>
      | * {InvoiceName} | * {DocumentKind} {Number}

paper AmountDue
  text 60 20 20>
    | | ~ Hours | {sum BillHours:units}
  when IsCredit
    text 60 20 20>
      | | = Credit | = $ {sum BillAmount:money}
  unless IsCredit
    text 60 20 20>
      | | = Amount due | = $ {sum BillAmount:money}
    use Payee

paper Payee
  when InvoiceAddress1
    text
      |
      | ~ Payable to {InvoiceName}, {InvoiceAddress1}[, {InvoiceAddress2}][, {InvoiceCSZ}][, by {DueDate:date}].
  unless InvoiceAddress1
    text
      |
      | ~ Payable to {InvoiceName}[, {BranchAddress1}][, {BranchCity}][, {BranchStateCode}][ {BranchPostalCode}][, by {DueDate:date}].
'

INSERT INTO QORSysWorkstationFiles (OSFileName, BinaryImage) VALUES
    ('INVOICING TEMPLATE:INVOICE.RPT', CONVERT(varbinary(max),
'paper INVOICE Standard Invoice
  rows SELECT *, CASE :TrimZeros WHEN ''1'' THEN ShortNumber ELSE DYNInvcNmbr END AS Number FROM V_EnhancedInvoiceMAN WHERE :selection ORDER BY DYNInvcNmbr, WeekEnding, PurchaseOrder, Last_Name, First_Name;
    each DYNInvcNmbr
      use Letterhead
      each WeekEnding
        each PurchaseOrder
          text 60 40>
            | * [Week ending {WeekEnding:date}] | ~ [Purchase order {PurchaseOrder}]
          list 27 27 16 10> 10> 14>
            | Employee | Position | Work | Quantity | Rate | Amount
            | {First_Name} {Last_Name} | {Position_Title} | {PayBillDescription} | {BillUnits:units} | {BillRate:money} | {BillAmount:money}
      use AmountDue' + @Around)),
    ('INVOICING TEMPLATE:INVDETL.RPT', CONVERT(varbinary(max),
'paper INVDETL Invoice by Time Slip
  rows SELECT *, CASE :TrimZeros WHEN ''1'' THEN ShortNumber ELSE DYNInvcNmbr END AS Number FROM V_EnhancedInvoiceMAN WHERE :selection ORDER BY DYNInvcNmbr, WeekEnding, Last_Name, First_Name, DocumentNumber, TimecardKey;
    each DYNInvcNmbr
      use Letterhead
      each TimecardKey
        text 60 40>
          | * {First_Name} {Last_Name} | ~ [Time slip {DocumentNumber}, ][week ending {WeekEnding:date}]
          | {Position_Title} | ~ [Purchase order {PurchaseOrder}]
        list 56 14> 14> 16>
          | Work | Quantity | Rate | Amount
          | {PayBillDescription} | {BillUnits:units} | {BillRate:money} | {BillAmount:money}
      use AmountDue' + @Around)),
    ('INVOICING TEMPLATE:INVSUMM.RPT', CONVERT(varbinary(max),
'paper INVSUMM Summary Invoice
  rows SELECT *, CASE :TrimZeros WHEN ''1'' THEN ShortNumber ELSE DYNInvcNmbr END AS Number FROM V_EnhancedInvoiceMAN WHERE :selection ORDER BY DYNInvcNmbr, WeekEnding, PurchaseOrder, Position_Title;
    each DYNInvcNmbr
      use Letterhead
      each WeekEnding
        each PurchaseOrder
          text 60 20> 20>
            | * [Week ending {WeekEnding:date}][, purchase order {PurchaseOrder}] | ~ Hours | ~ Amount
          each Position_Title
            text 60 20> 20>
              | {Position_Title} | {sum BillHours:units} | {sum BillAmount:money}
          text
            |
      use AmountDue' + @Around))
GO
