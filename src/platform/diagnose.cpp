/*
 * Turns each note into one line of text and gives it to the listener, or, when there is none, to
 * Qt's log if notes are switched on.
 */
#include "diagnose.h"
#include "uitzondering.h"
#include <QLoggingCategory>
#include <atomic>
#include <mutex>

namespace
{
std::atomic<bool> aan = false;
std::mutex slot;
std::function<void(const QString&)> luisteraar;

void meld(const QString& text)
{
    std::function<void(const QString&)> ontvanger;
    {
        // The listener is copied under the lock but called after it is released, so it may itself
        // report or call luister without waiting for itself.
        const std::scoped_lock vast(slot);
        ontvanger = luisteraar;
    }
    if (ontvanger)
        ontvanger(text);
    else if (aan)
        qInfo("%s", qUtf8Printable(text));
}
} // namespace

void Diagnose::zetActief(bool actief)
{
    aan = actief;
}
bool Diagnose::actief()
{
    return aan;
}
void Diagnose::regel(const QString& text)
{
    meld(text);
}
void Diagnose::fout(const QString& text)
{
    meld(QStringLiteral("[FOUT] ") + text);
}

void Diagnose::uitzondering(const QString& plaats, const std::exception& fout)
{
    meld(plaats + QStringLiteral(": ") + QString::fromUtf8(fout.what()));
}

void Diagnose::luister(std::function<void(const QString&)> nieuw)
{
    const std::scoped_lock vast(slot);
    luisteraar = std::move(nieuw);
}
