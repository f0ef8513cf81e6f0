#include "hulp/testomgeving.h"
#include "platform/vensters/toepassing.h"
#include "platform/vensters/webweergave.h"

// The web engine keeps much of its memory to the end on purpose, so a test that has loaded it is not checked for leaks.
extern "C" int __lsan_is_turned_off()
{
    return Webweergave::isMotorGeladen();
}

// It also deletes objects through a base class that is smaller than they are. For the rest see kernmain.cpp.
extern "C" const char* __asan_default_options()
{
    return "new_delete_type_mismatch=0:intercept_tls_get_addr=0";
}

int main(int argc, char** argv)
{
    bereidTestprocesVoor();
    Toepassing toepassing(argc, argv);
    ::testing::InitGoogleTest(&argc, argv);
    ::testing::AddGlobalTestEnvironment(new Testomgeving);
    return RUN_ALL_TESTS();
}
