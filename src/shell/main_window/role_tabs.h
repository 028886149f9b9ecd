#pragma once

#include "screens/openers.h"

#include <QTabWidget>

class RolePage;

// The pages of the main window. Each role has its own, kept in the table TABROLES. The screen of a page is opened
// when the page is first seen, so that a login needs to fill only one list.
class RoleTabs : public QTabWidget {
public:
    explicit RoleTabs(QWidget* parent = nullptr);

    static QStringList Roles(); // "Accounting", ..., "Service"; "Personal" only for users who have pages of their own

    // Shows the pages of a role; of "Service", with a message, when the role has none. Gives the role that is shown.
    QString Build(const QString& role);
    void ShowFirst();    // of those that have a screen
    bool CloseScreens(); // false: one stays open, and with it all pages
    void Clear();

protected:
    void resizeEvent(QResizeEvent* event) override;

private:
    void addPage(const QString& caption, const Opening& opening = {});
    void addRow(const QString& row);
};
