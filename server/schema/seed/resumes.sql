-- What resumes are written from, until the office has templates of its own; the names stand for what is known about a person.

INSERT INTO CodeResumeTemplate (Code, Description, IsDefault) VALUES
    ('STANDARD', 'Jobs first, then schools', 1), ('SHORT', 'One page without address', 0)
GO

DECLARE @Begin varchar(200), @Heading varchar(20), @Text varchar(20)
SELECT @Begin = '{\rtf1\ansi\deff0{\fonttbl{\f0\fswiss Arial;}}{\colortbl;\red53\green93\blue138;}{\b\fs32 ', @Heading = '\par\par{\b\fs22\cf1 ', @Text = '}\par{\fs20 '
INSERT INTO QORSysWorkstationFiles (OSFileName, BinaryImage) VALUES
    ('RESUME:STANDARD', CONVERT(varbinary(max), @Begin + '$$$FirstNameLastName$$$' + @Text + '$$$Address$$$' + @Text + '$$$Phone$$$   $$$Email$$$}' +
     @Heading + 'Profile' + @Text + '$$$Biography$$$}' + @Heading + 'Experience' + @Text + '$$$PastEmployers$$$}' +
     @Heading + 'Education' + @Text + '$$$Education$$$}' + @Heading + 'Skills' + @Text + '$$$Skills$$$}' +
     @Heading + 'Credentials' + @Text + '$$$Credentials$$$}\par}')),
    ('RESUME:SHORT', CONVERT(varbinary(max), @Begin + '$$$FirstNameLastInitial$$$' + @Text + 'Presented by $$$BranchName$$$, $$$BranchPhone$$$}' +
     @Heading + 'Skills' + @Text + '$$$Skills$$$}' + @Heading + 'Experience' + @Text + '$$$PastEmployers$$$}' +
     @Heading + 'Education' + @Text + '$$$Education$$$}\par}'))
GO
