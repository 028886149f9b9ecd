// A form with a hundred fields of the house, and one with as many of the bare library's.
#include "controls/fields/check_box.h"
#include "controls/fields/combo.h"
#include "controls/fields/date_edit.h"
#include "controls/fields/text_edit.h"
#include "controls/form/form_fields.h"
#include "controls/house_style.h"

#include <QApplication>
#include <QCheckBox>
#include <QComboBox>
#include <QDateEdit>
#include <QFormLayout>
#include <QLineEdit>
#include <benchmark/benchmark.h>

// Both kinds of form pass through here, so they are laid out and painted at the same size. Without
// processEvents() the painting would still be pending when the iteration ends.
static void open(QWidget& form) {
    form.resize(700, 500);
    form.show();
    QApplication::processEvents();
}

static void Bare(benchmark::State& state) {
    for (auto _ : state) {
        // The form is destroyed at the end of each iteration and takes its children with it, so
        // the time covers making, showing and destroying 25 times 4 fields.
        QWidget form;
        auto* fields = new QFormLayout(&form);
        for (int i = 0; i < 25; ++i) {
            fields->addRow("Text", new QLineEdit("Some text"));
            auto* choice = new QComboBox;
            choice->addItems({"TX - Texas", "OH - Ohio"});
            // Index 1 is Ohio, the same choice the other form loads with "OH".
            choice->setCurrentIndex(1);
            fields->addRow("Choice", choice);
            fields->addRow("Date", new QDateEdit(QDate(2026, 12, 31)));
            auto* check = new QCheckBox("Check");
            check->setChecked(true);
            fields->addRow(check);
        }
        open(form);
    }
}
BENCHMARK(Bare)->Unit(benchmark::kMillisecond);

// QWidget stands first among the bases and is therefore complete when FormFields receives the
// pointer.
struct Form : QWidget, FormFields {
    Form() : FormFields(this) {
        for (int i = 0; i < 25; ++i) {
            TQORxEdit& text = field<TQORxEdit>("text", "Text").length(30);
            TQORCombo& choice = field<TQORCombo>("choice", "Choice").items({"TX - Texas", "OH - Ohio"});
            TQORxDate& date = field<TQORxDate>("date", "Date");
            TQORCheckbox& check = field<TQORCheckbox>("check", "Check");
            text.Load("Some text");
            choice.Load("OH");
            date.Load("12/31/2026");
            check.Load("1");
        }
        // The fields are arranged once, after all hundred have been made and loaded.
        arrange();
    }
};

static void OfTheHouse(benchmark::State& state) {
    for (auto _ : state) {
        Form form;
        open(form);
    }
}
BENCHMARK(OfTheHouse)->Unit(benchmark::kMillisecond);

int main(int argc, char** argv) {
    qputenv("QT_QPA_PLATFORM", "offscreen");
    QApplication application(argc, argv);
    applyHouseStyle(application);
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
}
