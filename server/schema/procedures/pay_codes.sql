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

-- What a unit of each code pays and bills by default: by the assignment, or else its order. A vendor is paid in place of the employee.
CREATE VIEW AssignmentRate AS
SELECT OA.Assignment_ID, CODE.Code,
       CASE CODE.Code WHEN REGULAR.ValueString THEN CASE WHEN OA.VendorKey IS NULL THEN OA.RateRGPay ELSE OA.RateRGVendor END
                      WHEN OVERTIME.ValueString THEN CASE WHEN OA.VendorKey IS NULL THEN OA.RateOTPay ELSE OA.RateOTVendor END
                      WHEN DOUBLETIME.ValueString THEN CASE WHEN OA.VendorKey IS NULL THEN OA.RateDTPay ELSE OA.RateDTVendor END
                      ELSE CASE WHEN OA.VendorKey IS NULL THEN ISNULL(OWN.RatePay, PROPOSED.RatePay) ELSE OWN.VendorPay END END AS PayRate,
       CASE CODE.Code WHEN REGULAR.ValueString THEN OA.RateRGBill WHEN OVERTIME.ValueString THEN OA.RateOTBill WHEN DOUBLETIME.ValueString THEN OA.RateDTBill
                      ELSE ISNULL(OWN.RateBill, PROPOSED.RateBill) END AS BillRate
FROM OrderAssignment OA
     INNER JOIN CodePayBill CODE ON CODE.Code <> ''
     LEFT JOIN OrderAssignmentPayCodes OWN ON OWN.Assignment_ID = OA.Assignment_ID AND OWN.PayCode = CODE.Code
     LEFT JOIN OrderMasterPayCodes PROPOSED ON PROPOSED.Order_ID = OA.Order_ID AND PROPOSED.PayCode = CODE.Code
               AND NOT EXISTS (SELECT * FROM OrderAssignmentPayCodes ANY_CODE WHERE ANY_CODE.Assignment_ID = OA.Assignment_ID)
     LEFT JOIN QORSysConfig REGULAR ON REGULAR.ConfigKey = 'TimeCardManager\PayCode\RegularCode'
     LEFT JOIN QORSysConfig OVERTIME ON OVERTIME.ConfigKey = 'TimeCardManager\PayCode\OvertimeCode'
     LEFT JOIN QORSysConfig DOUBLETIME ON DOUBLETIME.ConfigKey = 'TimeCardManager\PayCode\DoubletimeCode'
GO

-- What a unit on a slip pays and bills by default. Hours that are taken back cost what they did in their week, whatever has been agreed on since.
-- A slip that isn't stored yet has the key -1.
CREATE FUNCTION dbo.SlipRate (@Assignment_ID char(8), @WeekEnding datetime, @Code varchar(6), @Units decimal(19, 4), @TimecardKey int) RETURNS TABLE AS RETURN (
    SELECT ISNULL(BEFORE.PayRate, RATE.PayRate) AS PayRate, ISNULL(BEFORE.BillRate, RATE.BillRate) AS BillRate, CASE WHEN BEFORE.PayRate IS NULL THEN 0 ELSE 1 END AS IsTakenBack
    FROM AssignmentRate RATE
         LEFT JOIN (SELECT TOP 1 LINE.PayRate + LINE.VendorRate AS PayRate, LINE.BillRate
                    FROM AIM_Timecard SLIP INNER JOIN AIM_TimecardLine LINE ON LINE.TimecardKey = SLIP.TimecardKey
                    WHERE @Units < 0 AND SLIP.AssignmentKey = @Assignment_ID AND SLIP.WeekEnding = @WeekEnding AND LINE.PayBillCode = @Code
                      AND LINE.PayUnits + LINE.VendorUnits + LINE.BillUnits > 0 AND (SLIP.TimecardKey < @TimecardKey OR @TimecardKey < 0)
                    ORDER BY LINE.LineKey DESC) BEFORE ON 1 = 1
    WHERE RATE.Assignment_ID = @Assignment_ID AND RATE.Code = @Code)
GO
