#include "voortgang.h"

IVoortgang* voortgangsvenster = nullptr;
