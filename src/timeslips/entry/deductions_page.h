#pragma once

#include <QDate>
#include <QString>

#include <functional>

class FormFields;
class QAction;
class QWidget;
class TQORGridSQL;
class TQORSmoothMenu;
class WhenSeen;

// The page of a slip with what the next pay run takes from its employee.
class DeductionsPage {
public:
    struct Slip {
        int batch = 0;
        QString employee; // none: nothing can be taken, and the page isn't seen
        QDate weekEnding;
    };
    DeductionsPage(FormFields& form, std::function<Slip()> slip, std::function<void()> chooseEmployee);

    void AddTo(TQORSmoothMenu& menu, bool mayAdd, bool mayChange);
    void Refresh(); // another employee may have them
    void Enable();

private:
    void read();
    void changed();
    void edit(const QString& row);
    void remove();
    QString selected() const;

    FormFields& form_;
    const std::function<Slip()> slip_;
    const std::function<void()> chooseEmployee_; // before something can be taken from him
    QWidget& page_;
    TQORGridSQL& list_;
    WhenSeen& seen_;
    QAction *edit_ = nullptr, *delete_ = nullptr;
    bool mayChange_ = false;
};
