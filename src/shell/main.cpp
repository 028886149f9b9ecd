#include "shell/client.h"

#include <QApplication>

int main(int argc, char** argv) {
    QApplication application(argc, argv);
    return RunClient(QApplication::arguments().mid(1));
}
