#pragma once

#include <QWidget>
#include <functional>

class QHBoxLayout;
class QPushButton;

// A row of buttons that lead to what others know of a customer or a contact: the professional network, the time-sheet
// service. Only those that the office has an address for are there.
class OutsideLinks : public QWidget {
    Q_OBJECT

public:
    using Text = std::function<QString()>;

    explicit OutsideLinks(QWidget* parent = nullptr);
    void SearchCompany(const Text& name) { search("View Customer LinkedIn Profile", "companies", name); }
    void SearchPerson(const Text& words) { search("Search for LinkedIn Profile", "people", words); }
    void TimeSheets(const Text& customer); // who the service knows under this number
    void ShowTimeSheets(bool isKnownThere);

private:
    void search(const char* caption, const char* what, const Text& words);
    QPushButton& add(const char* caption, std::function<void()> open);

    QHBoxLayout* row_;
    QPushButton* timeSheets_ = nullptr;
};

QString TempBuddyCustomerOf(const QString& divisionID); // the service's number of its customer
