-- An address that is not resolved yet. Counties and places come from CodeFIPS.tsv and CodeGeoLocation.tsv.
INSERT INTO CodeGeoLocation (GeoLocationKey, City) VALUES (0, '')
GO
