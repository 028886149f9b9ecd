#include <gtest/gtest.h>

#include <QApplication>

int main(int argc, char** argv) {
    QApplication application(argc, argv);
    QApplication::setStyle("fusion"); // the desktop's own style would move pixels
    testing::InitGoogleTest(&argc, argv);
    return RUN_ALL_TESTS();
}
