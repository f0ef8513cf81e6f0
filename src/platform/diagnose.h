#pragma once
#include <QString>
#include <functional>

// Notes for the developers: programming errors and caught exceptions under a fixed name. Silent unless switched on in
// the settings; never holds a secret.
namespace Diagnose
{
void zetActief(bool actief);
bool actief();
void regel(const QString& text);
void fout(const QString& text);
void uitzondering(const QString& plaats, const std::exception& fout);

// Tests listen here; an empty function ends it.
void luister(std::function<void(const QString&)> luisteraar);
} // namespace Diagnose
