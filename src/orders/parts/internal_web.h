#pragma once

#include "controls/form/form_part.h"

#include <QObject>

class QWidget;
class TQORCheckbox;
class TQORDateTime;
class TQORLinkEdit;
class TQORxMemo;

// Whether an order is shown on the agency's own web pages, and what is said there. Only web publishers decide it.
class InternalWeb : public QObject, public FormPart {
public:
    InternalWeb(FormFields& form, const TQORxMemo& jobDescription); // proposed when there is no other text

    void Forget();   // when the order was published of which this one is a copy
    void Withdraw(); // the page of another order
    void Loaded(const QString& key) override;

protected:
    bool eventFilter(QObject* memo, QEvent* event) override;

private:
    const TQORxMemo& jobDescription_;
    TQORCheckbox& isPublished_;
    TQORLinkEdit& replyTo_;
    TQORDateTime& date_;
    TQORxMemo& text_;
    QString order_;
};
