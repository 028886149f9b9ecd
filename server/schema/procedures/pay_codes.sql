-- Rates of the pay codes beside regular time, overtime and double time: an assignment's own, else its order's, else none.

CREATE VIEW OtherPayCode AS
SELECT Code, Description, SortOrder, IsShowOnOMAndOA FROM CodePayBill
WHERE Code NOT IN (SELECT ValueString FROM QORSysConfig
                   WHERE ConfigKey IN ('TimeCardManager\PayCode\RegularCode', 'TimeCardManager\PayCode\OvertimeCode', 'TimeCardManager\PayCode\DoubletimeCode'))
GO

-- The rates as they are stored, shown and saved; with @Vendor what the vendor gets in place of the pay. Whoever shows
-- them fills in what they come to.
CREATE PROCEDURE QOR_GETPAYCODES_TODISPLAY @Context char(2), @Order_ID varchar(8), @Assignment_ID varchar(8), @Vendor int = 0 AS
BEGIN
    SET NOCOUNT ON
    DECLARE @IsOwn bit
    SET @IsOwn = CASE WHEN @Context <> 'OM' AND EXISTS (SELECT * FROM OrderAssignmentPayCodes WHERE Assignment_ID = @Assignment_ID) THEN 1 ELSE 0 END
    SELECT Code, ISNULL(SortOrder, 0) AS SortOrder, Pay, Bill, Pay AS ShownPay, Bill AS ShownBill, Pay AS SavedPay, Bill AS SavedBill, Description, '' AS Markup, '' AS Margin
    FROM (SELECT CODE.Code, CODE.SortOrder, CODE.Description,
                 ISNULL(CASE @IsOwn WHEN 0 THEN CASE @Vendor WHEN 0 THEN PROPOSED.RatePay END ELSE CASE @Vendor WHEN 0 THEN OWN.RatePay ELSE OWN.VendorPay END END, 0) AS Pay,
                 ISNULL(CASE @IsOwn WHEN 0 THEN PROPOSED.RateBill ELSE OWN.RateBill END, 0) AS Bill
          FROM OtherPayCode CODE
               LEFT JOIN OrderAssignmentPayCodes OWN ON OWN.Assignment_ID = @Assignment_ID AND OWN.PayCode = CODE.Code
               LEFT JOIN OrderMasterPayCodes PROPOSED ON PROPOSED.Order_ID = @Order_ID AND PROPOSED.PayCode = CODE.Code
          WHERE CODE.IsShowOnOMAndOA = 1) RATES
    ORDER BY SortOrder, Code
END
GO
