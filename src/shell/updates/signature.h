#pragma once

#include <QString>

// Digests lie in the same database as the files, so whoever writes one writes the other. An office that wants more puts
// the maker's public key beside the program, where no client can write: [Server] PublicKey in UpdateServer.ini, 64 digits.
// Then only files with the maker's signature (Ed25519, as "openssl pkeyutl -sign -rawin" writes it) are stored and run.
bool SignaturesAreAsked();
bool IsSigned(const QString& fileName, const QByteArray& signature); // also true where none is asked
