/*
 * Hands out the program's one signal hub, built at first use.
 */
#include "database/boomsignalen.h"

Boomsignalen& boomsignalen()
{
    static Boomsignalen signalen;
    return signalen;
}
