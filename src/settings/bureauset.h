#pragma once
#include <QString>

// The folder of the second set of standard reports, in the templates folder.
inline const QString bureauset = QStringLiteral("Bureau-rapporten");
