/*
 * Gives veldVastleggen an empty body, so calling it changes nothing.
 */
#include "app/vensters/sFrmPersoon.h"

void TFrmPersoon::veldVastleggen() {}
