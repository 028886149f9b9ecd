#pragma once

void ShowInternalLog(); // what the client asked the database for lately
