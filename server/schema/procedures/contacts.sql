-- The events in which a contact takes part, or those in which he doesn't.
CREATE FUNCTION dbo.GRID_LIST_CONTACTEVENT_ROWS (@Contact_ID varchar(8), @TakesPart bit) RETURNS TABLE AS RETURN
SELECT EVENT.Description AS Event, FREQUENCY.Description AS Frequency, EVENT.Event_ID AS [Event ID]
FROM ContactEventMaster EVENT
     LEFT JOIN ContactEventDetail OWN ON OWN.Event_ID = EVENT.Event_ID AND OWN.Contact_ID = @Contact_ID
     LEFT JOIN IO_EventFrequency FREQUENCY ON FREQUENCY.Code = EVENT.Frequency
WHERE CASE WHEN OWN.Contact_ID IS NULL THEN 0 ELSE 1 END = @TakesPart
GO

-- For programs that sort them themselves: all events, with the contact's own marked.
CREATE PROCEDURE EP_LIST_CONTACT_EVENT @Contact_ID varchar(8) AS
SELECT EVENT.Event_ID, CASE WHEN OWN.Contact_ID IS NULL THEN '0' ELSE '1' END AS TakesPart, EVENT.Frequency, OWN.Unit_Count, OWN.Comment, EVENT.Description
FROM ContactEventMaster EVENT LEFT JOIN ContactEventDetail OWN ON OWN.Event_ID = EVENT.Event_ID AND OWN.Contact_ID = @Contact_ID
ORDER BY EVENT.Event_ID
GO

-- When somebody last spoke with him, in each way.
CREATE PROCEDURE QORCT_RECENTCONTACTDATES @Contact_ID varchar(8) AS
SELECT ISNULL(METHOD.Description, 'Other') AS Method, CONVERT(varchar(10), MAX(H.Actual_DateTime), 101) AS [Date]
FROM History H LEFT JOIN IO_HistoryMethod METHOD ON METHOD.Code = H.Event_Method
WHERE H.Contact_ID = @Contact_ID AND H.SalesClassification <> ''
GROUP BY METHOD.Description
ORDER BY MAX(H.Actual_DateTime) DESC
GO
