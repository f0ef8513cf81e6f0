#include "hulp/testomgeving.h"
#include <QGuiApplication>

int main(int argc, char** argv)
{
    bereidTestprocesVoor();
    QGuiApplication toepassing(argc, argv);
    ::testing::InitGoogleTest(&argc, argv);
    ::testing::AddGlobalTestEnvironment(new Testomgeving);
    return RUN_ALL_TESTS();
}
