#pragma once

#include <QColor>
#include <QHash>
#include <QObject>
#include <QSet>
#include <QString>
#include <optional>

class QWidget;
class TQORDatabase;

// What a customer has changed about one caption of one screen.
struct LabelOverride {
    QString caption;
    QColor colour;
    bool visible = true;
    bool readOnly = false; // these two are only for fields
    bool required = false;
};

// The caption overrides of the label group in force. While an administrator assigns labels all captions are red and a
// right click on one changes it.
class TQORCustomLabelList : public QObject {
    Q_OBJECT

public:
    const LabelOverride* InstanceLabel(const QString& screen, const QString& field) const;
    void AddLabel(const QString& screen, const QString& field, const LabelOverride& label);
    void DeleteLabel(const QString& screen, const QString& field);
    int Count() const { return int(labels_.size()); }

    void ReadQORScreenLabels();  // of the group, after the login and when the group changes
    void WriteQORScreenLabels(); // asks first; when it fails the changes are kept and can be saved again

    bool Assigning() const { return assigning_; }
    void ChangeLabels(bool assign);

    // The group; empty: the default one. Its condition is "LabelGroup = 'Sales'" or "LabelGroup IS NULL".
    void SetGroupName(const QString& name);
    const QString& GroupName() const { return group_; }
    bool StaysForTesting = false; // the group, whoever logs in next
    QString ShownGroupName() const { return group_.isEmpty() ? "DEFAULT" : group_; }
    static QString GroupCondition(const QString& group);
    bool LabelsChanged() const { return !edited_.isEmpty() || newPassword_; }
    void SetPassword(const QString& password); // stored with the next save
    bool PasswordFits(const QString& password) const;

Q_SIGNALS:
    void changed(); // captions have to be shown anew

private:
    struct Place {
        QString screen, field;
        bool operator==(const Place& other) const = default;
    };
    friend size_t qHash(const Place& place, size_t seed) { return qHashMulti(seed, place.screen, place.field); }
    static Place placeOf(const QString& screen, const QString& field);

    struct Entry {
        QString screen, field;
        LabelOverride label;
    };
    QHash<Place, Entry> labels_;
    QSet<Place> edited_; // since they were read: a colleague may be at work on others
    QString group_;
    std::optional<QString> newPassword_;
    bool assigning_ = false;
};
TQORCustomLabelList& LabelList();

inline constexpr QLatin1String colourOnly("*Color Only*"); // the caption of an override that leaves it as it was designed

// The dialog behind the right click: what the user made of a caption.
struct LabelChange {
    enum Kind { Nothing, Save, Restore } kind = Nothing;
    LabelOverride label;
};
LabelChange askLabel(QWidget* parent, const QString& original, const LabelOverride& now, bool isField, bool mayHide, bool mayRequire);
void writeGroupPassword(const QString& group, const QString& password);
