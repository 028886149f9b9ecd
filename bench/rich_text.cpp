// A document of a thousand pages: its plain text, the whole document, and writing it again.
#include "platform/rich_text/rich_text.h"

#include <QGuiApplication>
#include <QTextDocument>
#include <benchmark/benchmark.h>

// Builds one RTF text of 45,000 lines, 45 to a page, and keeps it for the three benchmarks: taking
// out its plain text, loading it into a document, and writing a loaded document as RTF again.
static const QByteArray& thousandPages() {
    static const QByteArray text = [] {
        QByteArray rtf = "{\\rtf1{\\fonttbl{\\f0 Arial;}}";
        for (int line = 0; line < 45'000; ++line)
            rtf += "\\pard\\plain\\f0\\fs20 Line {\\b " + QByteArray::number(line) +
                   "} of a very long life with many employers and some schools\\par\n";
        return rtf + "}";
    }();
    return text;
}

static void PlainText(benchmark::State& state) {
    for (auto _ : state) benchmark::DoNotOptimize(plainText(thousandPages()));
}
BENCHMARK(PlainText)->Unit(benchmark::kMillisecond);

static void Loaded(benchmark::State& state) {
    for (auto _ : state) {
        // A new document in each round, so that loading starts from an empty one; its destruction
        // is timed as well.
        QTextDocument document;
        loadRichText(document, thousandPages());
    }
}
BENCHMARK(Loaded)->Unit(benchmark::kMillisecond);

static void Stored(benchmark::State& state) {
    QTextDocument document;
    // Loaded ahead of the loop, so only the writing is timed.
    loadRichText(document, thousandPages());
    for (auto _ : state) benchmark::DoNotOptimize(toRtf(document));
}
BENCHMARK(Stored)->Unit(benchmark::kMillisecond);

int main(int argc, char** argv) {
    // Has to be set before the application is made, which picks its platform then.
    qputenv("QT_QPA_PLATFORM", "offscreen");
    QGuiApplication application(argc, argv);
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
}
