#include "hulp/testomgeving.h"
#include "platform/vensters/toepassing.h"

int main(int argc, char** argv)
{
    bereidTestprocesVoor();
    Toepassing toepassing(argc, argv);
    ::testing::InitGoogleTest(&argc, argv);
    ::testing::AddGlobalTestEnvironment(new Testomgeving);
    return RUN_ALL_TESTS();
}
