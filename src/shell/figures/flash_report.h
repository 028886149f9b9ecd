#pragma once

void FlashReport(); // sales and gross profit of some weeks, as a text that other programs take
