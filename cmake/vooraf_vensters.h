#pragma once
#include "vooraf_kern.h"
#include <QtWidgets>
