#include "hulp/testomgeving.h"
#include <QGuiApplication>

// Where a library keeps memory for each thread, as that for JPEG does, the search for leaks guesses its size, and may
// crash on it.
extern "C" const char* __asan_default_options()
{
    return "intercept_tls_get_addr=0";
}

int main(int argc, char** argv)
{
    bereidTestprocesVoor();
    QGuiApplication toepassing(argc, argv);
    ::testing::InitGoogleTest(&argc, argv);
    ::testing::AddGlobalTestEnvironment(new Testomgeving);
    return RUN_ALL_TESTS();
}
