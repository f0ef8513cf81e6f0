#include "kiesKleur.h"
#include "settings/nsProgrammaInstellingen.h"
#include <QColorDialog>

using NsProgrammaSettings::CustomColors;

namespace
{
// The places of the dialog count downwards, the colours of the settings along the rows.
int plaats(int nummer)
{
    return nummer % 8 * 2 + nummer / 8;
}

void zetEigenKleuren()
{
    for (int i = 0; i < 16; ++i) {
        bool leesbaar = false;
        const int kleur = CustomColors.Color[size_t(i)].tekst().toInt(&leesbaar, 16);
        if (leesbaar)
            QColorDialog::setCustomColor(plaats(i), naarQColor(kleur));
    }
}

void bewaarEigenKleuren()
{
    for (int i = 0; i < 16; ++i)
        CustomColors.Color[size_t(i)] = QString::number(vanQColor(QColorDialog::customColor(plaats(i))), 16)
                                            .toUpper()
                                            .rightJustified(6, QLatin1Char('0'));
}
} // namespace

std::optional<TColor> kiesKleur(QWidget* eigenaar, TColor huidig)
{
    zetEigenKleuren();
    QColorDialog dialoog(naarQColor(huidig), eigenaar);
    dialoog.setOption(QColorDialog::DontUseNativeDialog); // only its own dialog knows the custom colours
    const bool gekozen = dialoog.exec() == QDialog::Accepted;
    bewaarEigenKleuren();
    if (!gekozen)
        return std::nullopt;
    return vanQColor(dialoog.selectedColor());
}
