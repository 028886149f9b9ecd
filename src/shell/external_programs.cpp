#include "core/handler.h"
#include "core/ini_file.h"
#include "core/paths.h"
#include "core/text_parts.h"
#include "platform/run_program.h"
#include "screens/forms/form.h"

#include <QFileIconProvider>
#include <QFileInfo>
#include <QLabel>
#include <QToolButton>
#include <QVBoxLayout>

namespace {

class TfrmExternalPrograms : public TBForm {
    static constexpr int Places = 5;
    QToolButton* places[Places];
    QLabel* nothing;

    void FormCreate() override {
        setWindowTitle("External Programs");
        auto* list = new QVBoxLayout(&widget("programs", new QWidget));
        list->setContentsMargins(12, 12, 12, 12);
        for (int i = 0; i < Places; ++i) {
            places[i] = new QToolButton;
            places[i]->setObjectName("ui" + QString::number(i + 1));
            places[i]->setToolButtonStyle(Qt::ToolButtonTextBesideIcon);
            places[i]->setIconSize({24, 24});
            places[i]->setMinimumHeight(34);
            list->addWidget(places[i]);
            connect(places[i], &QToolButton::clicked, this, handler([this, i] { RunProgramClick(i); }));
        }
        nothing = new QLabel("No programs yet. \"Setup\" takes up to five.");
        nothing->setProperty("quiet", true);
        list->addWidget(nothing);
        list->addStretch();
        setMinimumSize(360, 260);
    }

    struct Program {
        QString path, description, parameter;
    };
    static Program programAt(int place) {
        const TIniFile settings(WorkIniFile());
        const auto read = [&](const char* key) {
            return settings.ReadString("SystemConfiguration", key + QString::number(place + 1)).trimmed();
        };
        return {read("ExternalProgram"), read("ExternalProgramDescription"), read("ExternalProgramParameter")};
    }

    // The settings may have changed since the last time, while another page of the main window was seen or above this one.
    void showEvent(QShowEvent* event) override {
        TBForm::showEvent(event);
        showPrograms();
    }
    bool event(QEvent* event) override {
        if (event->type() == QEvent::WindowActivate) showPrograms();
        return TBForm::event(event);
    }

    void showPrograms() {
        bool any = false;
        QPixmap blank(24, 24); // captions stay in one column
        blank.fill(Qt::transparent);
        for (int i = 0; i < Places; ++i) {
            const Program program = programAt(i);
            const QFileInfo file(program.path);
            places[i]->setVisible(!program.path.isEmpty());
            any |= !program.path.isEmpty();
            const QString& caption = program.description.isEmpty() ? program.path : program.description;
            places[i]->setText(DoubleAmpersand(caption, caption));
            places[i]->setIcon(file.isFile() ? QIcon::fromTheme(file.completeBaseName(), QFileIconProvider().icon(file)) : blank);
            places[i]->setToolTip(program.path);
        }
        nothing->setVisible(!any);
    }

    void RunProgramClick(int place) {
        const Program program = programAt(place);
        const QStringList parameters = program.parameter.isEmpty() ? QStringList() : QStringList(program.parameter);
        if (!program.path.isEmpty()) RunProgram(program.path, parameters);
    }
};

} // namespace

// The programs that the user has set up for this workstation, ready to be started.
void LoadExternalPrograms() { ShowScreen<TfrmExternalPrograms>({}); }
