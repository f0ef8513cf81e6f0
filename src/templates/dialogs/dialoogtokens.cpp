/*
 * Carries out the dialog and form tokens of a template. Each handler takes its parameters from the
 * front of the list, in a fixed order, and then works on a named set: dialogs and the boxes of
 * forms are in `sets`, the forms themselves in `tabbladDialogen`. Defining and filling shows
 * nothing. The window opens when an answer is first asked for, works on a copy, and its answers
 * are written back into the sets, from which later requests are served. Clearing resets the flags
 * that hold a window back.
 */
#include "templates/interpreter/tokenaanroep.h"
#include "templates/sets/doorlopen.h"
#include <QFileInfo>

// The dialogs of a template (_DIAL…) and its forms with tabs (_FORM…). A form has a box in each cell, and such a box is
// a dialog like any other, named after form, tab, column and row.

using namespace Qt::StringLiterals;

namespace
{
using Dialoog = ClsSjabloonSetDialoogitems;
using Formulier = ClsSjabloonSetDialoogTabbladen;

// The kind of a dialog is stored as the id of its token and goes to the window unconverted, so
// both enumerations need the same numbers.
static_assert(int(dsRadio) == tkDIALRADIO && int(dsVinkje) == tkDIALCHECK && int(dsTekst) == tkDIALEDIT &&
              int(dsGetal) == tkDIALNEDI && int(dsMemo) == tkDIALMEMO && int(dsAfbeelding) == tkDIALIMG &&
              int(dsKleur) == tkDIALCOLOR && int(dsMeerRegels) == tkDIALMULTEDIT);
constexpr int dialoogbreedte = 170, formulierbreedte = 500;

// ---- Parameters: each takes the next one off the list when it fits, and leaves the value alone when it doesn't.

void neemTekst(Tokenaanroep& t, QString& waarde)
{
    if (t.parameter().isTekst())
        waarde = t.neemParameter().tekst;
}

void neemGetal(Tokenaanroep& t, int& waarde)
{
    if (t.parameter().isGetal())
        waarde = t.neemParameter().getal;
}

// Also digits in a text, and variables. False when it is none of these.
bool neemNumeriek(Tokenaanroep& t, int& waarde)
{
    // A missing parameter counts as success and leaves the value as it was. Unlike neemTekst and
    // neemGetal, this takes a parameter off the list even when it doesn't fit.
    const bool gelukt = t.parameters.empty() || t.numeriekeParameter(waarde).isEmpty();
    t.neemParameter();
    return gelukt;
}

// ---- What dialogs and forms share

void meldOnbekend(const Tokenaanroep& t, const QString& naam)
{
    t.fout(u"Dialoog "_s + naam + u" niet gedefinieerd"_s);
}

template <class Set> std::shared_ptr<Set> zoekOfMeld(const Tokenaanroep& t, const QString& naam)
{
    // The type of the set decides the container. A caller that gets null needs no message of its
    // own.
    const ClsSjabloonSetContainer* sets = std::is_same_v<Set, Formulier> ? t.data.tabbladDialogen : t.data.sets;
    auto set = sets->geefSet<Set>(naam);
    if (!set)
        meldOnbekend(t, naam);
    return set;
}

void maakDialoog(const Tokenaanroep& t, const QString& naam, const QString& titel, int breedte, const QString& tekst,
                 int soort)
{
    if (t.data.sets->maakSetDialoogitems(naam, titel, breedte, tekst, soort, setpositie(t)) != srToegevoegd)
        meldSetFout(t, *t.data.sets, setDialoogitems, naam);
}

Sjabloondialoog voorVenster(const Dialoog& dialoog)
{
    // The window gets a copy, so a dialog that is broken off leaves the answers in the set
    // unchanged.
    Sjabloondialoog kopie{dialoog.titel, dialoog.breedte, dialoog.tekst, dialoog.dialoogSoort, {}};
    for (const ClsSjabloonDialoogitem& item : dialoog.elementen)
        kopie.items.push_back({item.actief, item.waarde, item.positie, item.label, item.tekst});
    return kopie;
}

void neemAntwoordenOver(Dialoog& dialoog, const Sjabloondialoog& kopie)
{
    // Only the value and the text come back; label, position and activity remain those of the
    // template. The shorter of the two lists sets the limit.
    for (std::size_t i = 0; i < std::min(dialoog.elementen.size(), kopie.items.size()); ++i) {
        dialoog.elementen[i].waarde = kopie.items[i].waarde;
        dialoog.elementen[i].tekst = kopie.items[i].tekst;
    }
}

void breekAf(Tokenaanroep& t)
{
    t.loop().rapportAfbreken = true;
    t.geenWaarde();
}

// The value of _DIALEXP and _FORMEXP: the item that the next parameter points at, else the number of the chosen one.
void geefAntwoord(Tokenaanroep& t, const Dialoog& dialoog, const QString& naam)
{
    const int soort = dialoog.dialoogSoort, aantal = dialoog.aantal();
    const auto& items = dialoog.elementen;
    if (t.parameters.empty()) {
        // In these kinds an item holds something typed in, not a choice, so there is no chosen
        // number to give.
        if (soort == tkDIALEDIT || soort == tkDIALNEDI)
            return t.fout(u"Dialoog "_s + naam + u": Geen index opgegeven"_s);
        // Counts from 1: the values 0, 1, 0 give 2. When nothing is chosen the answer is 0.
        const auto gekozen = std::find_if(items.begin(), items.end(), [](const auto& i) { return i.waarde != 0; });
        t.getal = gekozen == items.end() ? 0 : int(gekozen - items.begin()) + 1;
        return;
    }
    int index = 1;
    // An empty dialog has to leave here, because the lookup below falls back on the first item. It
    // does so without a message; a wrong index gives one.
    if (const QString fout = t.numeriekeParameter(index); !fout.isEmpty() || aantal == 0) {
        if (!fout.isEmpty())
            t.fout(fout);
        return t.parameters.clear();
    }
    t.neemParameter();
    // Zero and negative numbers count back from the end: with three items 0 becomes 3 and -1
    // becomes 2. What is still out of range, such as -3 or 5, gets the first item.
    if (index <= 0)
        index += aantal;
    const ClsSjabloonDialoogitem& item = items[std::size_t(index >= 1 && index <= aantal ? index - 1 : 0)];
    if (soort == tkDIALEDIT || soort == tkDIALCOLOR || soort == tkDIALMULTEDIT)
        t.geefTekst(item.tekst);
    else
        t.geefGetal(item.waarde);
}

// ---- Dialogs

void definieerDialoog(Tokenaanroep& t)
{
    const QString naam = t.neemParameter().tekst;
    const int soort = t.neemParameter().tokenId;
    // The standard title is only for a call that ends after the kind; a title that is given but
    // empty stays empty.
    const QString titel = t.parameters.empty() ? u"Sjabloon dialoog"_s : t.neemParameter().tekst;
    const QString tekst = t.neemParameter().tekst;
    int breedte = dialoogbreedte;
    neemNumeriek(t, breedte);
    maakDialoog(t, naam, titel, breedte, tekst, soort);
}

void voegItemToe(Tokenaanroep& t)
{
    const QString naam = t.neemParameter().tekst;
    ClsSjabloonDialoogitem item;
    // Each value is taken only if its type fits, so the text may be left out: after the name, "Ja"
    // and 1 give the label "Ja", no text and the value 1.
    neemTekst(t, item.label);
    neemTekst(t, item.tekst);
    neemGetal(t, item.waarde);
    if (const auto dialoog = zoekOfMeld<Dialoog>(t, naam))
        dialoog->voegToe(item);
}

void leesDialoog(Tokenaanroep& t)
{
    const QString naam = t.neemParameter().tekst;
    const auto dialoog = t.data.sets->geefSet<Dialoog>(naam);
    // A dialog without items is treated like an unknown one, so no empty window opens. The
    // remaining parameters are dropped.
    if (!dialoog || dialoog->aantal() == 0) {
        t.parameters.clear();
        return meldOnbekend(t, naam);
    }
    // The flag is set before the window opens, so a dialog is shown once however many of its items
    // are asked for.
    if (!std::exchange(dialoog->getoond, true)) {
        Sjabloondialoog kopie = voorVenster(*dialoog);
        if (!t.parser.thread.gebruikersDialoog(kopie))
            return breekAf(t);
        neemAntwoordenOver(*dialoog, kopie);
    }
    geefAntwoord(t, *dialoog, naam);
}

void heropenDialoog(Tokenaanroep& t)
{
    if (const auto dialoog = zoekOfMeld<Dialoog>(t, t.parameter().tekst))
        dialoog->getoond = false;
}

void verwijderDialoog(Tokenaanroep& t)
{
    if (zoekOfMeld<Dialoog>(t, t.parameter().tekst))
        t.data.sets->verwijderSet(t.parameter().tekst);
}

void toonInformatie(Tokenaanroep& t)
{
    if (t.parser.debuggen)
        t.parser.thread.debuggerTekst(t.parameter().tekst);
    else
        t.parser.thread.toonInformatie(t.parameter().tekst);
}

// ---- Forms

struct Vakadres {
    QString formulier;
    int tabblad = 0, kolom = 0, rij = 0;

    // Tab 1, column 2, row 3 of form f is "f_1_2_3". The numbers are filled in before the form's
    // name is put in front, so a "%1" in that name stays as it is.
    QString naam() const { return formulier + u"_%1_%2_%3"_s.arg(tabblad).arg(kolom).arg(rij); }
    bool pastIn(Formulier& vorm) const
    {
        // Tabs count from 1, the list from 0. Column and row are held to their upper limits only;
        // gevuldeVakken adds the lower ones.
        const ClsSjabloonDialoogTabblad* blad = tabblad >= 1 ? vorm.element(tabblad - 1) : nullptr;
        return blad && kolom <= blad->kolommen && rij <= blad->rijen;
    }
};

Vakadres leesVakAdres(Tokenaanroep& t)
{
    // The four parts come off the list in this order. A number that is missing stays 0, and tab 0
    // fits in no form.
    Vakadres adres{t.neemParameter().tekst};
    for (int* nummer : {&adres.tabblad, &adres.kolom, &adres.rij})
        neemNumeriek(t, *nummer);
    return adres;
}

// The cells of a form that have a box. It goes by the boxes, because a template may ask for any number of cells.
std::vector<Vakadres> gevuldeVakken(const ClsSjabloonSetContainer& sets, const QString& naam, Formulier& formulier)
{
    std::vector<Vakadres> vakken;
    for (const auto& ingang : sets.alle()) {
        const QStringList nummers = ingang.first.mid(naam.size() + 1).split(u'_');
        if (nummers.size() != 3)
            continue;
        const Vakadres adres{naam, nummers[0].toInt(), nummers[1].toInt(), nummers[2].toInt()};
        // The name is built again from the numbers and compared, since the split doesn't look at
        // what stood before them. For form f, "g_1_2_3" also yields 1, 2, 3, but comes back as
        // "f_1_2_3" and is dropped, as is "f_01_2_3".
        if (adres.naam() == ingang.first && adres.kolom >= 1 && adres.rij >= 1 && adres.pastIn(formulier) &&
            sets.geefSet<Dialoog>(ingang.first))
            vakken.push_back(adres);
    }
    return vakken;
}

void definieerFormulier(Tokenaanroep& t)
{
    const QString naam = t.neemParameter().tekst;
    QString titel = u"Sjabloon tabbladdialoog"_s;
    int breedte = formulierbreedte;
    neemTekst(t, titel);
    // A wrong width is reported, but the form is made all the same, so that its tabs and boxes
    // still find it.
    if (!neemNumeriek(t, breedte))
        t.fout(u"Dialoogaanroep (FORMDEF) met onjuiste of geen parameters"_s);
    if (t.data.tabbladDialogen->maakSetDialoogTabbladen(naam, titel, breedte, setpositie(t)) != srToegevoegd)
        meldSetFout(t, *t.data.tabbladDialogen, setDialoogTabbladen, naam);
}

void voegTabbladToe(Tokenaanroep& t)
{
    const QString naam = t.neemParameter().tekst;
    // Without numbers a tab has one column and one row.
    ClsSjabloonDialoogTabblad tabblad{{}, 1, 1};
    neemTekst(t, tabblad.titel);
    neemGetal(t, tabblad.kolommen);
    neemGetal(t, tabblad.rijen);
    if (const auto formulier = zoekOfMeld<Formulier>(t, naam))
        formulier->voegToe(tabblad);
}

void definieerVak(Tokenaanroep& t)
{
    const Vakadres adres = leesVakAdres(t);
    const int soort = t.neemParameter().tokenId;
    QString kop;
    neemTekst(t, kop);
    // A box has no window of its own, hence the empty title and the width 0.
    maakDialoog(t, adres.naam(), {}, 0, kop, soort);
}

// What follows the label. False at the first number that is none.
bool leesVakitem(Tokenaanroep& t, int soort, ClsSjabloonDialoogitem& item)
{
    const auto neemActief = [&] {
        int actief = 1;
        const bool gelukt = neemNumeriek(t, actief);
        item.actief = actief != 0;
        return gelukt;
    };
    // The kind decides the order: text and activity for the first two, then value, activity and
    // position for the others. An item is active unless a 0 is given.
    switch (soort) {
    case tkDIALEDIT:
    case tkDIALCOLOR:
        neemTekst(t, item.tekst);
        return neemActief();
    case tkDIALRADIO:
    case tkDIALCHECK:
    case tkDIALNEDI:
    case tkDIALMEMO:
    case tkDIALIMG:
    case tkDIALMULTEDIT:
        return neemNumeriek(t, item.waarde) && neemActief() && neemNumeriek(t, item.positie);
    default:
        return true;
    }
}

void voegVakitemToe(Tokenaanroep& t)
{
    const QString naam = leesVakAdres(t).naam();
    ClsSjabloonDialoogitem item;
    neemTekst(t, item.label);
    const auto vak = zoekOfMeld<Dialoog>(t, naam);
    if (!vak)
        return meldOnbekend(t, naam); // once for reading the item, once for adding it
    // The kind comes from the box, so the box must be found before the rest can be read. After a
    // wrong number the item is still added, with what was read up to there.
    if (!leesVakitem(t, vak->dialoogSoort, item))
        t.fout(u"Dialoogaanroep (FORMITEM) met onjuiste of geen parameters"_s);
    vak->voegToe(item);
}

bool toonFormulier(const Tokenaanroep& t, const QString& naam, Formulier& formulier)
{
    const ClsSjabloonSetContainer& sets = *t.data.sets;
    const std::vector<Vakadres> vakken = gevuldeVakken(sets, naam, formulier);
    Sjabloontabbladdialoog kopie{
        formulier.titel, formulier.breedte, QFileInfo(t.loop().rapportSjabloonnaam).path() + u'/', {}};
    for (const ClsSjabloonDialoogTabblad& tabblad : formulier.elementen)
        kopie.tabbladen.push_back({tabblad.titel, tabblad.rijen, tabblad.kolommen, {}});
    const auto cel = [&](const Vakadres& adres) -> Sjabloondialoog& {
        // Asking for a cell creates it, so only cells with a box get an entry in the copy.
        return kopie.tabbladen.at(std::size_t(adres.tabblad - 1)).vakken[{adres.kolom, adres.rij}];
    };
    for (const Vakadres& adres : vakken)
        cel(adres) = voorVenster(*sets.geefSet<Dialoog>(adres.naam()));
    if (!t.parser.thread.gebruikersTabbladDialoog(kopie))
        return false;
    // The same list of addresses serves both ways, so each answer returns to the box it came from.
    for (const Vakadres& adres : vakken)
        neemAntwoordenOver(*sets.geefSet<Dialoog>(adres.naam()), cel(adres));
    return true;
}

void leesFormulier(Tokenaanroep& t)
{
    const Vakadres adres = leesVakAdres(t);
    const auto formulier = t.data.tabbladDialogen->geefSet<Formulier>(adres.formulier);
    const auto vak = t.data.sets->geefSet<Dialoog>(adres.naam());
    if (!formulier || !adres.pastIn(*formulier) || !vak) {
        t.parameters.clear();
        return t.fout(u"Dialoog aanroep met onjuiste of geen parameters"_s);
    }
    // After one form no other is shown, until the template clears or deletes one.
    if (!std::exchange(t.parser.tabbladDialoogGetoond, true) && !std::exchange(formulier->getoond, true) &&
        !toonFormulier(t, adres.formulier, *formulier))
        return breekAf(t);
    geefAntwoord(t, *vak, adres.formulier);
}

void heropenFormulier(Tokenaanroep& t)
{
    // Both flags have to go, since leesFormulier opens a window only when neither is set.
    if (const auto formulier = zoekOfMeld<Formulier>(t, t.parameter().tekst))
        formulier->getoond = t.parser.tabbladDialoogGetoond = false;
}

void verwijderFormulier(Tokenaanroep& t)
{
    const QString& naam = t.parameter().tekst;
    const auto formulier = zoekOfMeld<Formulier>(t, naam);
    if (!formulier)
        return;
    // The boxes go before the form, because finding them needs its tabs and sizes. The list is
    // complete before the first removal, so nothing is removed from the sets while they are being
    // walked through.
    for (const Vakadres& adres : gevuldeVakken(*t.data.sets, naam, *formulier))
        t.data.sets->verwijderSet(adres.naam());
    t.parser.tabbladDialoogGetoond = false;
    t.data.tabbladDialogen->verwijderSet(naam);
}
} // namespace

void vulDialoogtokens(Tokenhandlers& tabel)
{
    tabel.zet(tkDIALDEF, definieerDialoog);
    tabel.zet(tkDIALADD, voegItemToe);
    tabel.zet(tkDIALEXP, leesDialoog);
    tabel.zet(tkDIALCLR, heropenDialoog);
    tabel.zet(tkDIALDEL, verwijderDialoog);
    tabel.zet(tkDIALERR, [](Tokenaanroep& t) { t.parser.thread.toonFout(t.parameter().tekst); });
    tabel.zet(tkDIALINFO, toonInformatie);
    // These name a kind in _DIALDEF or _FORMBOX, where they are read as a parameter.
    tabel.zetNietZelfstandig({tkDIALRADIO, tkDIALCHECK, tkDIALNEDI});

    tabel.zet(tkFORMDEF, definieerFormulier);
    tabel.zet(tkFORMTAB, voegTabbladToe);
    tabel.zet(tkFORMBOX, definieerVak);
    tabel.zet(tkFORMITEM, voegVakitemToe);
    tabel.zet(tkFORMEXP, leesFormulier);
    tabel.zet(tkFORMCLR, heropenFormulier);
    tabel.zet(tkFORMDEL, verwijderFormulier);
}
