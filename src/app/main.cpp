/*
 * Creates the application object first, then starts the program with the arguments after its own
 * name.
 */
#include "app/vensters/sFrmPersoon.h"
#include "platform/vensters/toepassing.h"

int main(int argc, char** argv)
{
    Toepassing toepassing(argc, argv);
    return startKwistel(toepassing.arguments().mid(1));
}
