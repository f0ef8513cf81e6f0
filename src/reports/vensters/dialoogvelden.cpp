/*
 * Turns the items of one template dialog into widgets and reads the answers back from them. The
 * constructor makes a widget for each item, lays it out with its label and keeps it in `velden`.
 * The kind belongs to the dialog, so its items share one widget class. leesTerug relies on this:
 * it pairs widgets and items by index and casts without a check, so the classes made in maakVeld
 * and the casts there must change together.
 */
#include "reports/vensters/dialoogvelden.h"
#include "platform/bestandssysteem.h"
#include "platform/diagnose.h"
#include "platform/uitzondering.h"
#include "platform/vensters/veilig.h"
#include "services/meldingen.h"
#include "services/vensters/nsStyle.h"
#include "services/vensters/schermhulp.h"
#include "settings/vensters/kiesKleur.h"
#include <QtWidgets>

using namespace Qt::StringLiterals;
using Item = Sjabloondialoog::Item;

namespace
{
constexpr char eigenschapKleur[] = "kleur";
constexpr int getalbreedte = 50, kleurbreedte = 28, kleurhoogte = 16; // at font size 10
// Caps the heights and the indent, which come from the template.
constexpr int hoogsteVeld = 4000;

// Without a number of its own, the first one in its text.
int getalVan(const Item& item)
{
    static const QRegularExpression cijfers(u"[0-9]+"_s);
    // A text such as "Max 25 of 30" gives 25. Without digits the match is empty, and toInt makes 0
    // of it.
    return item.waarde != Sjabloondialoog::geenWaarde ? item.waarde : cijfers.match(item.tekst).captured().toInt();
}

template <typename Knop> QWidget* maakKeuze(const Item& item)
{
    auto* knop = new Knop(alsBijschrift(item.label));
    knop->setChecked(item.waarde != 0 && item.waarde != Sjabloondialoog::geenWaarde);
    return knop;
}

QWidget* maakGetalveld(const Item& item, bool inTabblad)
{
    auto* veld = new QLineEdit(QString::number(getalVan(item)));
    if (inTabblad) {
        veld->setAlignment(Qt::AlignRight);
        veld->setFixedWidth(NsStyle::schaal(getalbreedte));
    } else {
        // An empty field and a lone sign pass this pattern too; toInt in leesTerug turns both into
        // 0.
        veld->setValidator(new QRegularExpressionValidator(QRegularExpression(u"[+-]?[0-9]*"_s), veld));
    }
    return veld;
}

QWidget* maakMemo(const Item& item, bool invoer)
{
    // An input memo without text starts with its label as content, and leesTerug returns that as
    // the answer when the user leaves it alone. A read-only memo shows the label whatever the text
    // is.
    auto* memo = new QPlainTextEdit(invoer && !item.tekst.isEmpty() ? item.tekst : item.label);
    memo->setProperty("Tag", 1); // not to be translated
    memo->setTabChangesFocus(true);
    // With a font height of 16, an item that asks for 10 gets 32, one that asks for 300 gets 300
    // and one that asks for 9000 gets 4000.
    memo->setFixedHeight(std::clamp(item.waarde, 2 * memo->fontMetrics().height(), hoogsteVeld));
    if (!invoer) {
        memo->setReadOnly(true);
        memo->setFrameShape(QFrame::NoFrame);
        // The Tab key skips the read-only text, but a click still gives it focus, so its text can
        // be selected and copied.
        memo->setFocusPolicy(Qt::ClickFocus);
        memo->viewport()->setAutoFillBackground(false);
    }
    return memo;
}

QWidget* maakAfbeelding(const Item& item, const QString& map)
{
    auto* afbeelding = new QLabel;
    afbeelding->setPixmap(QPixmap(Bestandssysteem::metSchuineStrepen(Bestandssysteem::zoekBestand(map + item.label))));
    afbeelding->setAlignment(Qt::AlignLeft | Qt::AlignTop);
    // The layout ignores the width of the picture, so a wide one is cut off at the right instead
    // of stretching the dialog.
    afbeelding->setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Fixed);
    afbeelding->setFixedHeight(std::clamp(item.waarde, 0, hoogsteVeld));
    return afbeelding;
}

void zetKleur(QToolButton* knop, const QColor& kleur)
{
    QPixmap vlak(knop->iconSize());
    vlak.fill(kleur);
    knop->setIcon(vlak);
    // The property holds the answer that leesTerug reads, and the icon only shows it. Setting both
    // here keeps them equal.
    knop->setProperty(eigenschapKleur, kleur);
}
} // namespace

Dialoogvelden::Dialoogvelden(Sjabloondialoog& dialoog, QBoxLayout* indeling, Vorm vorm, const QString& sjabloonmap)
    : dialoog(dialoog), vorm(vorm), sjabloonmap(sjabloonmap)
{
    for (const Item& item : dialoog.items) {
        QWidget* veld = maakVeld(item);
        // The kind is the same for each item, so an unknown one stops at the first. `velden` then
        // stays empty and leesTerug changes nothing.
        if (!veld)
            return;
        veld->setEnabled(item.actief);
        plaats(indeling, veld, item);
        velden.push_back(veld);
    }
}

QWidget* Dialoogvelden::maakVeld(const Item& item) const
{
    switch (dialoog.dialoogSoort) {
    case dsRadio:
        return maakKeuze<QRadioButton>(item);
    case dsVinkje:
        return maakKeuze<QCheckBox>(item);
    case dsTekst:
        return new QLineEdit(item.tekst);
    case dsGetal:
        return maakGetalveld(item, vorm == Vorm::inTabblad);
    case dsMemo:
    case dsMeerRegels:
        return maakMemo(item, dialoog.dialoogSoort == dsMeerRegels);
    case dsAfbeelding:
        return maakAfbeelding(item, sjabloonmap);
    case dsKleur:
        return maakKleurveld(item);
    default:
        return nullptr;
    }
}

QWidget* Dialoogvelden::maakKleurveld(const Item& item) const
{
    static const QRegularExpression kleurtekst(u"\\A#[0-9A-Fa-f]{6}\\z"_s);
    const bool geldig = kleurtekst.match(item.tekst).hasMatch();
    // A wrong colour doesn't stop the dialog: it is logged and shown, and the button starts out
    // white. Unless the user picks another, leesTerug then puts #FFFFFF in place of the wrong
    // text.
    if (!geldig) {
        const Exception fout(dialoog.tekst + u", "_s + item.label + u": "_s + item.tekst + u" is geen geldige kleur"_s);
        Diagnose::uitzondering(u"ClsThreadRapport::gebruikersTabbladDialoogSynchronized"_s, fout);
        toonFout(fout.Message);
    }
    auto* knop = new QToolButton;
    knop->setIconSize({NsStyle::schaal(kleurbreedte), NsStyle::schaal(kleurhoogte)});
    knop->setCursor(Qt::PointingHandCursor);
    zetKleur(knop, geldig ? QColor::fromString(item.tekst) : QColor(Qt::white));
    QObject::connect(knop, &QToolButton::clicked, knop, veilig("kleurKnopClick", [knop] {
                         const QColor huidig = knop->property(eigenschapKleur).value<QColor>();
                         // No value means that the user cancelled, and the button keeps its
                         // colour.
                         if (const auto gekozen = kiesKleur(knop->window(), vanQColor(huidig)))
                             zetKleur(knop, naarQColor(*gekozen));
                     }));
    return knop;
}

// A text field has its label above it, a small field beside it; the other kinds show their label themselves.
void Dialoogvelden::plaats(QBoxLayout* indeling, QWidget* veld, const Item& item) const
{
    const int soort = dialoog.dialoogSoort;
    const bool labelRechts = soort == dsKleur || (soort == dsGetal && vorm == Vorm::inTabblad);
    const bool labelBoven = !labelRechts && (soort == dsTekst || soort == dsGetal);
    auto* rij = new QHBoxLayout;
    rij->setContentsMargins(std::clamp(item.positie, 0, hoogsteVeld), 0, 0, 0);
    rij->addWidget(veld);
    // `labelRechts` also serves as the stretch factor below: 1 lets a label beside the field take
    // the rest of the row, 0 leaves a label above it at its own height.
    if ((labelRechts || labelBoven) && !item.label.isEmpty()) {
        auto* label = new QLabel(alsBijschrift(item.label));
        label->setTextFormat(Qt::PlainText);
        label->setWordWrap(true);
        label->setBuddy(veld);
        label->setEnabled(item.actief);
        (labelRechts ? rij : indeling)->addWidget(label, labelRechts);
    } else if (labelRechts) {
        // Without a label the stretch fills the row, so that the small field stays at the left.
        rij->addStretch();
    }
    // The row is added last, because a label that belongs above the field must already be in the
    // layout.
    indeling->addLayout(rij);
}

void Dialoogvelden::leesTerug() const
{
    for (size_t i = 0; i < velden.size(); ++i) {
        Item& item = dialoog.items[i];
        // Read-only memos and pictures have no case here, so their items keep what the template
        // gave.
        switch (dialoog.dialoogSoort) {
        case dsRadio:
        case dsVinkje:
            item.waarde = static_cast<QAbstractButton*>(velden[i])->isChecked();
            break;
        case dsTekst:
            item.tekst = static_cast<QLineEdit*>(velden[i])->text();
            break;
        case dsGetal:
            item.waarde = static_cast<QLineEdit*>(velden[i])->text().toInt();
            break;
        case dsMeerRegels: // templates count on the line ends that their own files have
            item.tekst = memotekst(static_cast<QPlainTextEdit*>(velden[i]));
            break;
        case dsKleur:
            // name() gives the form "#rrggbb", so an answer such as "#FF8000" passes the check in
            // maakKleurveld when it is offered again.
            item.tekst = velden[i]->property(eigenschapKleur).value<QColor>().name().toUpper();
            break;
        }
    }
}
