#include "paginaboek.h"
#include "services/vensters/nsStyle.h"
#include <QtWidgets>

namespace
{
constexpr int heleLetter = 100, kleinsteLetter = 65, letterstap = 5; // per cent of the window's font

int merkgrootte()
{
    return NsStyle::schaal(10);
}
} // namespace

class Paginaboek::Tabs : public QTabBar
{
public:
    using QTabBar::QTabBar;

    void deelIn()
    {
        krap = false;
        grootte = heleLetter;
        setIconSize(iconSize()); // makes the bar ask for the sizes of its tabs again
    }

protected:
    QSize tabSizeHint(int tab) const override
    {
        pasAan();
        QSize maat(ruimeBreedte(tab), fontMetrics().height() + NsStyle::schaal(13));
        if (krap)
            maat.setWidth(tekstbreedte(tab) + std::clamp(ruimtePerTab(), 0, NsStyle::schaal(20)));
        return maat;
    }

    QSize minimumTabSizeHint(int tab) const override { return {merkgrootte(), tabSizeHint(tab).height()}; }

    void paintEvent(QPaintEvent* gebeurtenis) override
    {
        if (!krap)
            return QTabBar::paintEvent(gebeurtenis);
        QStylePainter schilder(this);
        for (int tab = 0; tab < count(); ++tab) {
            if (!isTabVisible(tab))
                continue;
            QStyleOptionTab optie;
            initStyleOption(&optie, tab);
            schilder.drawControl(QStyle::CE_TabBarTabShape, optie);
            const QRect vlak = optie.rect;
            schilder.setFont(letter(tab == currentIndex()));
            QPalette kleuren = palette();
            kleuren.setCurrentColorGroup(isTabEnabled(tab) ? QPalette::Active : QPalette::Disabled);
            schilder.drawItemText(vlak.adjusted(0, NsStyle::schaal(5), 0, 0), Qt::AlignCenter, kleuren, isEnabled(),
                                  schilder.fontMetrics().elidedText(tabText(tab), Qt::ElideRight, vlak.width() + 1),
                                  QPalette::WindowText);
            const int merk = merkgrootte();
            tabIcon(tab).paint(&schilder, vlak.right() - merk - 2, vlak.top() + 1, merk, merk);
        }
    }

private:
    QFont letter(bool vet) const
    {
        QFont soort = font();
        if (soort.pixelSize() > 0)
            soort.setPixelSize(soort.pixelSize() * grootte / heleLetter);
        else
            soort.setPointSizeF(soort.pointSizeF() * grootte / heleLetter);
        soort.setBold(vet);
        return soort;
    }

    // The bar asks for every size again when one icon changes, and measuring a text is slow.
    int gemeten(const QString& tekst) const
    {
        const QFont vet = letter(true);
        const auto [plaats, nieuw] = breedten.try_emplace({vet, tekst});
        if (nieuw)
            plaats->second = QFontMetrics(vet).horizontalAdvance(tekst);
        return plaats->second;
    }

    // As if the tab were the chosen one and had its longest text: it stays in its place whatever is shown.
    int tekstbreedte(int tab) const { return std::max(gemeten(tabText(tab)), gemeten(tabData(tab).toString())); }

    // With its icon beside the text, or room for one.
    int ruimeBreedte(int tab) const
    {
        return QTabBar::tabSizeHint(tab).width() + tekstbreedte(tab) - gemeten(tabText(tab)) +
               (tabIcon(tab).isNull() ? iconSize().width() + 4 : 0);
    }

    // What each tab can have beside its text.
    int ruimtePerTab() const
    {
        int over = parentWidget()->width(), aantal = 0;
        for (int tab = 0; tab < count(); ++tab)
            if (isTabVisible(tab)) {
                over -= tekstbreedte(tab);
                ++aantal;
            }
        return over / std::max(aantal, 1);
    }

    // Only another width gives room back: the tabs don't change their look with every person.
    void pasAan() const
    {
        if (!krap) {
            int nodig = 0;
            for (int tab = 0; tab < count(); ++tab)
                if (isTabVisible(tab))
                    nodig += ruimeBreedte(tab);
            krap = nodig > parentWidget()->width();
        }
        while (krap && grootte > kleinsteLetter && ruimtePerTab() < NsStyle::schaal(7))
            grootte -= letterstap;
    }

    mutable std::map<std::pair<QFont, QString>, int> breedten;
    mutable bool krap = false;
    mutable int grootte = heleLetter;
};

Paginaboek::Paginaboek(QWidget* ouder) : QTabWidget(ouder), tabs(new Tabs(this))
{
    setTabBar(tabs);
    tabs->setDrawBase(false);
    setUsesScrollButtons(false);
}

void Paginaboek::resizeEvent(QResizeEvent* gebeurtenis)
{
    if (gebeurtenis->size().width() != gebeurtenis->oldSize().width())
        tabs->deelIn();
    QTabWidget::resizeEvent(gebeurtenis);
}
