-- Lists of matches. Each column bears the caption that the grid layout gives it.

-- Words are found anywhere in a description, in their order.
CREATE FUNCTION dbo.GRID_LOOKUP_ZENTRAMATCH_ROWS (@Find varchar(100) = NULL, @Owner varchar(36) = NULL) RETURNS TABLE AS RETURN
SELECT '0' AS [Select],
       SEARCHES.ZentraMATCHDescription AS Description,
       RTRIM(CM.Customer_Name) + CASE WHEN OM.Position_Title <> '' THEN ' - ' + RTRIM(OM.Position_Title) ELSE '' END AS [Order],
       SEARCHES.ZentraMATCHKey AS [ZentraMATCH Key],
       (SELECT COUNT(*) FROM ZMDetail DETAIL WHERE DETAIL.ZentraMATCHKey = SEARCHES.ZentraMATCHKey) AS Candidates,
       SEARCHES.UserKey AS Owner,
       SEARCHES.Branch_ID AS Branch,
       SEARCHES.ZentraMATCHKey AS [Match Key]
FROM ZentraMATCHSearches SEARCHES
     LEFT JOIN OrderMaster OM ON OM.Order_ID = SEARCHES.OrderKey
     LEFT JOIN CustomerMaster CM ON CM.Customer_ID = OM.Customer_ID
WHERE (ISNULL(@Find, '') = '' OR SEARCHES.ZentraMATCHDescription LIKE '%' + REPLACE(dbo.typed_text(@Find), ' ', '%') + '%')
  AND (@Owner IS NULL OR SEARCHES.UserKey = @Owner)
GO
