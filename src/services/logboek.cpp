#include "logboek.h"
void Logboek::schrijfLogregel(const QString&) {}
void Logboek::openLogbestand(const QString&) {}
void Logboek::sluitLogbestand() {}
void Logboek::heropenLogbestanden() {}
void Logboek::leegLogbestand() {}
bool Logboek::isOpen() { return false; }
QString Logboek::logbestandPad() { return {}; }
void Logboek::zetVenster(std::function<void(const QString&)>) {}
