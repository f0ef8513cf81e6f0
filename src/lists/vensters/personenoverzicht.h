#pragma once
#include <QString>
#include <functional>

// For every overview that names persons: asks whether the privacy filter applies and shows what `inhoud` makes under
// that answer; nothing after a cancel. The filter holds for the making only, not for what is drawn while the preview
// opens.
void toonOverzichtMetPersonen(const QString& titel, const std::function<QString()>& inhoud);
