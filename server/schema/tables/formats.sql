-- How the server shows numbers of the ledger, places, times, social security numbers and texts, and reads what is typed into a search.

CREATE FUNCTION dbo.fmt_account (@Account int, @Mode int) RETURNS varchar(20) AS
BEGIN
    RETURN CASE WHEN @Account IS NULL THEN '' ELSE RIGHT('0000' + CONVERT(varchar(10), @Account), 4) END
END
GO

CREATE FUNCTION dbo.fmt_corporation (@Corporation int) RETURNS varchar(20) AS
BEGIN
    RETURN CASE WHEN @Corporation IS NULL THEN '' ELSE RIGHT('00' + CONVERT(varchar(10), @Corporation), 2) END
END
GO

CREATE FUNCTION dbo.fmt_department (@Department int) RETURNS varchar(20) AS
BEGIN
    RETURN CASE WHEN @Department IS NULL THEN '' ELSE RIGHT('000' + CONVERT(varchar(10), @Department), 3) END
END
GO

CREATE FUNCTION dbo.fmt_city_state_zip (@City varchar(50), @StateCode varchar(2), @PostalCode varchar(6), @PostalCodePlus varchar(4)) RETURNS varchar(80) AS
BEGIN
    RETURN RTRIM(ISNULL(@City, '')) + CASE WHEN ISNULL(@StateCode, '') = '' THEN '' ELSE ', ' + @StateCode END
         + CASE WHEN ISNULL(@PostalCode, '') = '' THEN '' ELSE ' ' + RTRIM(@PostalCode) END
         + CASE WHEN ISNULL(@PostalCodePlus, '') = '' THEN '' ELSE '-' + RTRIM(@PostalCodePlus) END
END
GO

CREATE FUNCTION dbo.fmt_phone (@Phone varchar(20)) RETURNS varchar(30) AS
BEGIN
    RETURN CASE WHEN LEN(ISNULL(@Phone, '')) < 10 THEN ISNULL(@Phone, '')
                ELSE '(' + LEFT(@Phone, 3) + ') ' + SUBSTRING(@Phone, 4, 3) + '-' + SUBSTRING(@Phone, 7, 4) END
END
GO

-- "03/01/2027 8:00AM"; midnight is the day alone.
CREATE FUNCTION dbo.fmt_datetime (@Time datetime) RETURNS varchar(20) AS
BEGIN
    RETURN CONVERT(varchar(10), @Time, 101) + CASE WHEN @Time > CONVERT(date, @Time) THEN ' ' + LTRIM(RIGHT(CONVERT(varchar(20), @Time, 100), 7)) ELSE '' END
END
GO

-- Only the last four digits are for everybody.
CREATE FUNCTION dbo.FMTSSN (@Number varchar(11)) RETURNS varchar(11) AS
BEGIN
    RETURN CASE WHEN ISNULL(@Number, '') = '' THEN '' ELSE '***-**-' + RIGHT(RTRIM(@Number), 4) END
END
GO

-- A month is stored as 042016, and lists sort it as 201604.
CREATE FUNCTION dbo.year_month (@Month varchar(6)) RETURNS varchar(6) AS
BEGIN
    RETURN NULLIF(RIGHT(RTRIM(@Month), 4) + LEFT(@Month, 2), '')
END
GO

-- A text within HTML or XML.
CREATE FUNCTION dbo.xml_text (@Text varchar(500)) RETURNS varchar(3000) AS
BEGIN
    RETURN REPLACE(REPLACE(REPLACE(ISNULL(RTRIM(@Text), ''), '&', '&amp;'), '"', '&quot;'), '<', '&lt;')
END
GO

CREATE FUNCTION dbo.have_feature_dynamics_payroll () RETURNS int AS
BEGIN
    RETURN 0
END
GO

-- What is typed into a search. A telephone number is its digits, however it is written; other texts are none.
CREATE FUNCTION dbo.typed_phone (@Typed varchar(100)) RETURNS varchar(100) AS
BEGIN
    DECLARE @Digits varchar(100)
    IF @Typed LIKE '%[^0-9().+ -]%' RETURN ''
    SET @Digits = REPLACE(REPLACE(REPLACE(REPLACE(REPLACE(REPLACE(@Typed, '-', ''), '(', ''), ')', ''), ' ', ''), '.', ''), '+', '')
    RETURN CASE WHEN @Typed LIKE '+1%' OR LEN(@Digits) = 11 AND @Digits LIKE '1%' THEN SUBSTRING(@Digits, 2, 10) ELSE @Digits END
END
GO

-- The text itself, before LIKE: "_" and "[" are letters like others.
CREATE FUNCTION dbo.typed_text (@Typed varchar(100)) RETURNS varchar(300) AS
BEGIN
    RETURN REPLACE(REPLACE(@Typed, '[', '[[]'), '_', '[_]')
END
GO

-- A company's name as people type it: "st brendan tri state" is St. Brendan & Tri-State.
CREATE FUNCTION dbo.typed_company (@Name varchar(300)) RETURNS varchar(300) AS
BEGIN
    RETURN REPLACE(REPLACE(REPLACE(REPLACE(@Name, '''', ''), '.', ''), '-', ' '), ' & ', ' ')
END
GO

-- 235 is the record 00000235.
CREATE FUNCTION dbo.typed_key (@Typed varchar(100)) RETURNS varchar(100) AS
BEGIN
    IF @Typed LIKE '%[^0-9]%' OR LEN(@Typed) > 8 RETURN @Typed
    RETURN RIGHT('00000000' + @Typed, 8)
END
GO
