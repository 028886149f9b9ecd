#pragma once

void ShowAboutForm();
