#pragma once

#include <QString>

class QWidget;

// Lets an administrator choose the label group whose captions he wants to change, make a new one, delete one or stop.
void CustomizeLabels(QWidget* parent);
void showLabelGroup(QWidget* parent, const QString& group); // its captions as a list

// Asked before a screen's designed captions come back. False: refused or cancelled.
bool askGroupPassword(QWidget* parent);
