/*
 * Opens the About box with version, connection and folder facts.
 */
#pragma once

void ShowAboutForm();
