-- Where an address lies. Addresses keep a GeoLocationKey; the names come from here.

CREATE TABLE CodeGeoLocation (
    GeoLocationKey int         NOT NULL PRIMARY KEY,
    City           varchar(50),
    StateCode      varchar(2),
    PostalCode     varchar(6),
    Country        varchar(10),
    County         varchar(10),
    Latitude       float,
    Longitude      float
)
GO

CREATE TABLE CodeGeoState (
    StateCode   varchar(2)  NOT NULL PRIMARY KEY,
    Description varchar(50),
    IsDefault   bit         NOT NULL DEFAULT 0,
    FIPSState   varchar(2)
)
GO
