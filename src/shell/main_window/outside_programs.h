#pragma once

void RegisterOutsidePrograms(); // those that are installed beside the client
