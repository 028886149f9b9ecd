#include <gtest/gtest.h>

#include <QApplication>
#include <QDir>
#include <QTemporaryDir>

int main(int argc, char** argv) {
    // Also when somebody only asks for the list of tests, on a machine without a display.
    if (!qEnvironmentVariableIsSet("QT_QPA_PLATFORM")) qputenv("QT_QPA_PLATFORM", "offscreen");
    const QTemporaryDir home; // else what windows propose to store would land among the developer's own files
    qputenv("HOME", home.path().toUtf8());
    qputenv("CUPS_SERVER", "localhost:1"); // and on his paper
    QApplication application(argc, argv);
    QApplication::setStyle("fusion"); // the desktop's own style would move pixels
    if (const QString pictures = qEnvironmentVariable("SHOTS"); !pictures.isEmpty()) QDir().mkpath(pictures);
    testing::InitGoogleTest(&argc, argv);
    return RUN_ALL_TESTS();
}
