#pragma once

#include <QString>

class FormFields;
class QWidget;

// Lets an administrator choose the label group whose captions he wants to change, make a new one, delete one or stop.
void CustomizeLabels(QWidget* parent);
void showLabelGroup(QWidget* parent, const QString& group); // its captions as a list

void ResetChangedLabelsWithPassword(FormFields& form); // shows the designed captions of one open screen again
