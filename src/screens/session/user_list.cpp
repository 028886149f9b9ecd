#include "screens/session/user_list.h"

#include "controls/house_style.h"
#include "core/shown_codes.h"
#include "database/database.h"

QSet<QString> Administrators() {
    const QStringList ids = db1.Query("SELECT UPPER(RTRIM(User_ID)) FROM CFG_UserProfile WHERE IsAdministrator = 1").texts();
    return {ids.begin(), ids.end()};
}

UserDelegate::UserDelegate(QObject* parent) : QStyledItemDelegate(parent), administrators_(Administrators()) {}

void UserDelegate::initStyleOption(QStyleOptionViewItem* option, const QModelIndex& index) const {
    QStyledItemDelegate::initStyleOption(option, index);
    if (administrators_.contains(CodeOf(option->text).toUpper())) {
        option->palette.setColor(QPalette::Text, house::missing);
        option->palette.setColor(QPalette::HighlightedText, house::missing);
    }
}
