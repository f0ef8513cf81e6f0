#include "veilig.h"
#include "platform/diagnose.h"
#include "platform/uitzondering.h"
#include <cstdio>

namespace
{
std::function<void(const QString&)> foutmelder;

void toon(const QString& text)
{
    if (foutmelder)
        foutmelder(text);
    else
        std::fprintf(stderr, "%s\n", qUtf8Printable(text));
}
} // namespace

void zetFoutmelder(std::function<void(const QString&)> melder) { foutmelder = std::move(melder); }

void voerVeiligUit(const char* naam, const std::function<void()>& handeling)
{
    try {
        handeling();
    } catch (const Exception& e) {
        Diagnose::uitzondering(QString::fromLatin1(naam), e);
        toon(e.Message);
    } catch (const std::exception& e) {
        Diagnose::uitzondering(QString::fromLatin1(naam), e);
        toon(QString::fromUtf8(e.what()));
    }
}
