#pragma once
#include "bestandssysteem.h"

// How many copies of the program run for this user: each holds a locked file in the runtime folder for as long as it
// lives, so that a killed copy stops counting by itself.
class Programmakopieen
{
public:
    Programmakopieen();
    ~Programmakopieen();
    int aantal() const; // this one included

private:
    QString map, pad;
    Bestandssysteem::Slot slot;
};
