/*
 * Runs handlers so that their exceptions end here: each is caught, sorted by type, noted, and its
 * text passed on to be shown. One flag, shared by the message and by Stilte, sends further texts
 * to the standard error output meanwhile.
 */
#include "veilig.h"
#include "platform/clsThread.h"
#include "platform/diagnose.h"
#include "platform/uitzondering.h"
#include <cstdio>
#include <utility>

namespace
{
std::function<void(const QString&)> foutmelder;
bool bezig = false; // with a message, or with drawing

void toon(const QString& text)
{
    // What goes wrong while a message stands there would bring up another one, and so on.
    if (!foutmelder || bezig) {
        std::fprintf(stderr, "%s\n", qUtf8Printable(text));
        return;
    }
    bezig = true;
    try {
        foutmelder(text);
    } catch (const std::exception& e) {
        Diagnose::uitzondering(QStringLiteral("foutmelder"), e);
    }
    bezig = false;
}
} // namespace

Stilte::Stilte() : vorige(std::exchange(bezig, true)) {}

Stilte::~Stilte()
{
    // Puts back the earlier value, not false, so that an inner Stilte doesn't end the silence of
    // an outer one.
    bezig = vorige;
}

void zetFoutmelder(std::function<void(const QString&)> melder)
{
    foutmelder = std::move(melder);
}

void meldGevangen(const char* naam)
{
    const auto meld = [naam](const std::exception& fout, const QString& text) {
        Diagnose::uitzondering(QString::fromLatin1(naam), fout);
        opHoofdthread([&] { toon(text); });
    };
    try {
        // Throws the current exception again to learn its type, so this may only be called inside
        // a catch. The general std::exception must stay last, or it would take the others.
        throw;
    } catch (const Exception& e) {
        meld(e, e.Message);
    } catch (const std::bad_alloc& e) {
        meld(e, QStringLiteral("Te weinig geheugen."));
    } catch (const std::exception& e) {
        meld(e, QString::fromUtf8(e.what()));
    }
}

void voerVeiligUit(const char* naam, const std::function<void()>& handeling)
{
    try {
        handeling();
    } catch (...) {
        meldGevangen(naam);
    }
}
