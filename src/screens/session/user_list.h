#pragma once

#include <QSet>
#include <QStyledItemDelegate>

QSet<QString> Administrators(); // their user IDs, in capitals

// Draws lists of users, "JDOE - Jane Doe" or "JDOE", with the administrators in red:
//     list.setItemDelegate(new UserDelegate(&list));
class UserDelegate : public QStyledItemDelegate {
public:
    explicit UserDelegate(QObject* parent = nullptr);

protected:
    void initStyleOption(QStyleOptionViewItem* option, const QModelIndex& index) const override;

private:
    QSet<QString> administrators_; // as of when the list was made
};
