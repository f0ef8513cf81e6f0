/*
 * Shows one template file in a QScintilla page and moves its text between disk and editor. The
 * file name decides in `kiesStyler` which styler is attached, after which background and gutter
 * are set again. The template styler cuts each line with `deelRegelIn` and stores the state at its
 * end for the next line. Text changes pass through `merkGewijzigdeRegels`, which marks the lines
 * in the gutter until the next load or save. Scintilla counts lines from 0 and the public methods
 * from 1, so they convert at that border.
 */
#include "reports/debugger/vensters/sjabloonmemo.h"
#include "platform/bestandssysteem.h"
#include "platform/nsTekst.h"
#include "platform/tColor.h"
#include "platform/uitzondering.h"
#include "reports/debugger/debuggergegevens.h"
#include "reports/debugger/sjabloonkleuring.h"
#include "reports/vensters/logvak.h"
#include "services/clsVertaler.h"
#include "services/vensters/nsStyle.h"
#include "storage/nsDeelbestanden.h"
#include <QtWidgets>

using namespace Qt::StringLiterals;
using NsSjabloonDebugger::heeftExtensie;

namespace
{
// The values are marker numbers and also bit positions in the margin masks and in the answer of
// `markersAtLine`: `mkGewijzigd` is 2, so its bit is 4.
enum Merk { mkBreekpunt, mkLoopregel, mkGewijzigd };
enum Marge { maNummers, maMerken, maGewijzigd, maVouwen };

// Blue is the high byte and red the low one: `gewijzigdkleur` is red E8, green B8, blue 30.
constexpr TColor zwart = 0, wit = 0xFFFFFF, rood = 0x0000FF, blauw = 0xFF0000, marine = 0x800000, fuchsia = 0xFF00FF,
                 groen = 0x008000, zilver = 0xC0C0C0, cursorregelkleur = 0xEACAB6, gewijzigdkleur = 0x30B8E8;

struct Uiterlijk {
    TColor kleur;
    bool vet, schuin;
};
// In the order of Sjabloonkleuring::Stijl.
constexpr Uiterlijk sjabloonstijlen[] = {{zwart, false, false},   {0x0033CC, true, false},  {blauw, true, false},
                                         {0xFF00BF, true, false}, {0xDF7401, true, false},  {0x804000, true, false},
                                         {rood, true, false},     {0x0066FF, true, false},  {0x298A08, true, false},
                                         {wit, true, false},      {0x0FA8DB, false, false}, {blauw, false, true},
                                         {rood, false, false},    {fuchsia, true, false},   {marine, false, true}};
// Catches a style without a row, but not rows in the wrong order.
static_assert(std::size(sjabloonstijlen) == Sjabloonkleuring::aantalStijlen);

void zetUiterlijk(QsciLexer& styler, int stijl, Uiterlijk uiterlijk)
{
    QFont letter = vasteLetter();
    letter.setBold(uiterlijk.vet);
    letter.setItalic(uiterlijk.schuin);
    styler.setFont(letter, stijl);
    styler.setColor(naarQColor(uiterlijk.kleur), stijl);
}

// Refers to the caller's set of functions, so a change in it shows at the next styling without a
// new styler.
class SjabloonMemoStyler : public QsciLexerCustom
{
public:
    SjabloonMemoStyler(QObject* eigenaar, const QSet<QString>& functies) : QsciLexerCustom(eigenaar), functies(functies)
    {
    }
    const char* language() const override { return "Sjabloon"; }
    // QScintilla takes an empty description to mean that the style does not exist, so a font or
    // paper set for all styles reaches just the numbers that have one.
    QString description(int stijl) const override
    {
        return stijl < Sjabloonkleuring::aantalStijlen ? QString::number(stijl) : QString();
    }

    // The editor keeps a number for each line; it holds the state at the end of that line.
    void styleText(int begin, int einde) override
    {
        using S = QsciScintillaBase;
        // The line state is one integer with the block depth in the low 11 bits and the comment
        // depth above it. Comment depth 1 and block depth 3 give 2048 + 3 = 2051.
        constexpr int diepteBits = 11, diepsteBlok = (1 << diepteBits) - 1;
        QsciScintilla* memo = editor();
        // The cutter needs whole lines, so the work starts at the beginning of the line that holds
        // `begin`.
        int regel = int(memo->SendScintilla(S::SCI_LINEFROMPOSITION, begin));
        const int laatste = int(memo->SendScintilla(S::SCI_LINEFROMPOSITION, einde));
        const int bewaard = regel > 0 ? int(memo->SendScintilla(S::SCI_GETLINESTATE, regel - 1)) : 0;
        Sjabloonkleuring::Stand stand{bewaard >> diepteBits, bewaard & diepsteBlok};
        for (; regel <= laatste; ++regel) {
            // A line gets the level it starts with: the line with `_BEGI` stays at the outer level
            // and becomes a fold header, while the line with `_END` still belongs to the block. A
            // block that opens and closes on one line makes no header.
            const int ervoor = stand.blokdiepte;
            const QString tekst = memo->text(regel);
            startStyling(int(memo->SendScintilla(S::SCI_POSITIONFROMLINE, regel)));
            // Scintilla counts in UTF-8 bytes, so an é takes two. The text includes the line end,
            // so the pieces cover the line completely.
            for (const Sjabloonkleuring::Stuk& stuk : Sjabloonkleuring::deelRegelIn(tekst, stand, functies))
                setStyling(int(stuk.tekst.toUtf8().size()), stuk.stijl);
            // A greater depth would run over into the bits of the comment depth.
            stand.blokdiepte = std::min(stand.blokdiepte, diepsteBlok);
            const int kop = stand.blokdiepte > ervoor ? S::SC_FOLDLEVELHEADERFLAG : 0;
            memo->SendScintilla(S::SCI_SETFOLDLEVEL, regel, long((S::SC_FOLDLEVELBASE + ervoor) | kop));
            memo->SendScintilla(S::SCI_SETLINESTATE, regel,
                                long(stand.commentaardiepte) << diepteBits | stand.blokdiepte);
        }
    }

private:
    const QSet<QString>& functies;
};

// Null for a kind of file without colours.
QsciLexer* maakStyler(const QString& bestand, QObject* eigenaar, const QSet<QString>& functies)
{
    // Sets the font of all styles at once, so it has to run before `zetUiterlijk` makes single
    // styles bold or italic.
    const auto begin = [](QsciLexer* styler) {
        styler->setDefaultFont(vasteLetter());
        styler->setFont(vasteLetter());
        return styler;
    };
    QsciLexer* styler = nullptr;
    if (heeftExtensie(bestand, {u".ksj", u".ksjl", u".cfg"})) {
        styler = begin(new SjabloonMemoStyler(eigenaar, functies));
        for (int stijl = 0; stijl < Sjabloonkleuring::aantalStijlen; ++stijl)
            zetUiterlijk(*styler, stijl, sjabloonstijlen[stijl]);
    } else if (heeftExtensie(bestand, {u".html", u".htm"})) {
        styler = begin(new QsciLexerHTML(eigenaar));
        for (const int stijl : {QsciLexerHTML::HTMLComment, QsciLexerHTML::JavaScriptCommentLine})
            zetUiterlijk(*styler, stijl, {zilver, false, true});
    } else if (heeftExtensie(bestand, {u".css"})) {
        styler = begin(new QsciLexerCSS(eigenaar));
        zetUiterlijk(*styler, QsciLexerCSS::Comment, sjabloonstijlen[Sjabloonkleuring::commentaar]);
        zetUiterlijk(*styler, QsciLexerCSS::Value, sjabloonstijlen[Sjabloonkleuring::getal]);
        zetUiterlijk(*styler, QsciLexerCSS::ClassSelector, {groen, false, false});
    }
    return styler;
}

// A text that no longer fits the old code page becomes UTF-8.
QByteArray naarBytes(const QString& tekst, eTekstcodering codering)
{
    const auto metMerk = [&](QStringEncoder::Encoding vorm) {
        return QByteArray(QStringEncoder(vorm, QStringEncoder::Flag::WriteBom)(tekst));
    };
    switch (codering) {
    case tcUtf8MetMerk:
        return metMerk(QStringEncoder::Utf8);
    case tcUtf16be:
        return metMerk(QStringEncoder::Utf16BE);
    case tcUtf16le:
        return metMerk(QStringEncoder::Utf16LE);
    default:
        // The fallback leaves the page's `codering` alone, so a page that was read as ANSI tries
        // that code page again at each save.
        return codering == tcAnsi && NsTekst::pastInAnsi(tekst) ? NsTekst::naarAnsi(tekst) : tekst.toUtf8();
    }
}
} // namespace

Sjabloonmemo::Sjabloonmemo(const QSet<QString>& functies) : functies(functies)
{
    // The byte counts in the styler and in `laad` depend on a UTF-8 document.
    setUtf8(true);
    setFrameShape(QFrame::NoFrame);
    setTabWidth(4);
    // With tracking on, the width grows from 1 to that of the widest line shown; a larger start
    // would let short texts scroll sideways.
    setScrollWidth(1);
    setScrollWidthTracking(true);
    setCaretLineVisible(true);
    setCaretLineBackgroundColor(naarQColor(cursorregelkleur));
    SendScintilla(SCI_SETCARETLINEVISIBLEALWAYS, 1);
    setSelectionBackgroundColor(Kleur::link);
    setSelectionForegroundColor(Qt::white);
    setCallTipsForegroundColor(Kleur::zachteTekst);
    setCallTipsHighlightColor(Kleur::fout);
    if (QsciCommand* verdubbel = standardCommands()->boundTo(QKeyCombination(Qt::CTRL, Qt::Key_D).toCombined()))
        verdubbel->setKey(0); // the window has a command on this key
    standardCommands()->find(QsciCommand::Redo)->setAlternateKey((Qt::CTRL | Qt::SHIFT | Qt::Key_Z).toCombined());
    kiesStyler();

    connect(this, &QsciScintilla::marginClicked, this, [this](int, int regel) { Q_EMIT gootGeklikt(regel + 1); });
    // Also fires for the changes that `laad` makes itself, which is why that method clears the
    // flag at its end.
    connect(this, &QsciScintilla::textChanged, this, [this] { gewijzigd = true; });
    connect(this, &QsciScintillaBase::SCN_MODIFIED, this,
            [this](int positie, int soort, const char*, int, int nieuweRegels) {
                merkGewijzigdeRegels(positie, soort, nieuweRegels);
            });
}

void Sjabloonmemo::bouwGoot()
{
    constexpr int merkbreedte = 16, streepbreedte = 3;
    setMarginsFont(vasteLetter());
    setMarginsBackgroundColor(Kleur::kop);
    setMarginsForegroundColor(Kleur::zachteTekst);
    setMarginType(maNummers, NumberMargin);
    setMarginWidth(maNummers, u"00000"_s);
    setMarginWidth(maMerken, NsStyle::schaal(merkbreedte));
    // Scintilla draws a marker that is in no margin's mask as a background for the whole line, so
    // each one needs a margin here.
    setMarginMarkerMask(maMerken, 1 << mkBreekpunt | 1 << mkLoopregel);
    setMarginWidth(maGewijzigd, streepbreedte);
    setMarginMarkerMask(maGewijzigd, 1 << mkGewijzigd);
    // Only sensitive margins report clicks, so the strip of changed lines never leads to
    // `gootGeklikt`.
    setMarginSensitivity(maNummers, true);
    setMarginSensitivity(maMerken, true);
    setFolding(BoxedTreeFoldStyle, maVouwen);
    setFoldMarginColors(Kleur::kop, Kleur::kop);

    const auto definieer = [this](Merk merk, MarkerSymbol vorm, const QColor& kleur) {
        markerDefine(vorm, merk);
        setMarkerBackgroundColor(kleur, merk);
        setMarkerForegroundColor(kleur.darker(), merk);
    };
    definieer(mkBreekpunt, Circle, Kleur::fout);
    definieer(mkLoopregel, RightArrow, Kleur::voortgang);
    definieer(mkGewijzigd, FullRectangle, naarQColor(gewijzigdkleur));
}

// Another styler resets the look of the gutter too.
void Sjabloonmemo::kiesStyler()
{
    // `setLexer` does not delete the styler it replaces. The old one lives until the end of this
    // method, when the new one is already attached.
    const std::unique_ptr<QsciLexer> vorige(lexer());
    setLexer(maakStyler(naam, this, functies));
    // Takes effect on a page without a styler; otherwise the fonts of the styler count.
    setFont(vasteLetter());
    kleurAchtergrond();
    bouwGoot();
}

void Sjabloonmemo::kleurAchtergrond()
{
    const QColor papier = isReadOnly() ? Kleur::venster : Kleur::paneel;
    SendScintilla(SCI_STYLESETBACK, STYLE_DEFAULT, papier);
    if (!lexer())
        return setPaper(papier);
    // First all styles, then the exception: the obsolete tokens have white letters and get red
    // paper. The cast is needed because this style number means something else in the other
    // stylers.
    lexer()->setPaper(papier);
    if (dynamic_cast<SjabloonMemoStyler*>(lexer()))
        lexer()->setPaper(naarQColor(rood), Sjabloonkleuring::verouderd);
}

void Sjabloonmemo::vergrendel(bool vast)
{
    // The background depends on `isReadOnly`, so the lock has to be set first.
    setReadOnly(vast);
    kleurAchtergrond();
}

// Moving the end of what is styled back to the start leaves the work to the next painting.
void Sjabloonmemo::kleurOpnieuw()
{
    SendScintilla(SCI_STARTSTYLING, 0);
    viewport()->update();
}

void Sjabloonmemo::laad(const QString& pad)
{
    // Both reads come before the name and the text are touched, so a failure leaves these as they
    // were.
    const QString tekst = NsBestand::LeesTekstBestandInBuffer(pad, codering);
    opSchijf = Bestandssysteem::bestaat(pad) ? Bestandssysteem::inhoudVanBestand(pad) : QByteArray();
    naam = pad;
    kiesStyler();
    // One Windows line end is enough to choose that kind for new lines; the ends already in the
    // text are not converted.
    setEolMode(tekst.contains(u"\r\n") ? EolWindows : EolUnix);
    // `setText` and `text` stop at a zero character, and saving would then drop the rest of the file.
    const QByteArray bytes = tekst.toUtf8();
    clear();
    SendScintilla(SCI_APPENDTEXT, std::uintptr_t(bytes.size()), bytes.constData());
    // Without this, undo would go back to the empty page.
    SendScintilla(SCI_EMPTYUNDOBUFFER);
    // Inserting the text has marked its lines and set `gewijzigd` through the signals, so these
    // resets come last.
    markerDeleteAll(mkGewijzigd);
    setModified(false);
    gewijzigd = false;
}

bool Sjabloonmemo::isVervangen() const
{
    // Compares the bytes, so a rewrite with the same content does not count, and neither does a
    // file that is gone.
    return Bestandssysteem::bestaat(naam) && Bestandssysteem::inhoudVanBestand(naam) != opSchijf;
}

void Sjabloonmemo::bewaar(const QString& pad)
{
    if (Bestandssysteem::bestaat(pad) && Bestandssysteem::attributen(pad) & Bestandssysteem::alleenLezen)
        throw Exception(ClsVertaler::vertaal(u"Bestand is alleen-lezen"_s) + u": "_s + pad);
    if (const QString bezwaar = NsBestand::bezwaarOpenStamboom(pad); !bezwaar.isEmpty())
        throw EInGebruik(bezwaar);
    // This points into the editor's own buffer, so the text is copied out at once. The explicit
    // length carries zero characters along.
    const auto* inhoud = static_cast<const char*>(SendScintillaPtrResult(SCI_GETCHARACTERPOINTER));
    const QByteArray nieuw = naarBytes(QString::fromUtf8(inhoud, length()), codering);
    Bestandssysteem::vervangBestand(pad, nieuw);
    // Reached only when the write has succeeded; until then `opSchijf`, the name and the marks
    // still describe the old file.
    opSchijf = nieuw;
    if (pad != naam) {
        naam = pad;
        kiesStyler();
    }
    markerDeleteAll(mkGewijzigd);
    setModified(false);
    gewijzigd = false;
}

void Sjabloonmemo::merkGewijzigdeRegels(int positie, int soort, int nieuweRegels)
{
    // Scintilla reports styling and marker changes here too. Adding a mark is such a change, so
    // without this filter the method would set itself off again.
    if (!(soort & (SC_MOD_INSERTTEXT | SC_MOD_DELETETEXT)))
        return;
    const int eerste = int(SendScintilla(SCI_LINEFROMPOSITION, positie));
    for (int regel = eerste; regel <= eerste + std::max(nieuweRegels, 0); ++regel)
        if (!(markersAtLine(regel) & 1 << mkGewijzigd))
            markerAdd(regel, mkGewijzigd);
}

int Sjabloonmemo::cursorregel() const
{
    return int(SendScintilla(SCI_LINEFROMPOSITION, SendScintilla(SCI_GETCURRENTPOS))) + 1;
}

QString Sjabloonmemo::woordBijCursor() const
{
    const long positie = SendScintilla(SCI_GETCURRENTPOS);
    return text(int(SendScintilla(SCI_WORDSTARTPOSITION, positie, 1L)),
                int(SendScintilla(SCI_WORDENDPOSITION, positie, 1L)));
}

void Sjabloonmemo::gaNaarRegel(int regel)
{
    if (regel < 1 || regel > lines())
        return;
    SendScintilla(SCI_ENSUREVISIBLE, regel - 1); // it may be folded away
    // Scrolling counts display lines, without the folded ones, so the place is asked after the
    // unfolding.
    const long opScherm = SendScintilla(SCI_LINESONSCREEN), plaats = SendScintilla(SCI_VISIBLEFROMDOCLINE, regel - 1);
    // Scrolls only when the line is at the edge of the screen or beyond, and then puts it halfway:
    // with 40 lines on screen, place 100 makes 80 the first line.
    if (plaats <= firstVisibleLine() || plaats >= firstVisibleLine() + opScherm - 1)
        setFirstVisibleLine(int(std::max(plaats - opScherm / 2, 0L)));
    setCursorPosition(regel - 1, 0);
}

int Sjabloonmemo::zetBreekpunt(int regel)
{
    // The handle stays with the marker when lines above it come or go, unlike a line number.
    return markerAdd(regel - 1, mkBreekpunt);
}

bool Sjabloonmemo::heeftBreekpunt(int regel) const
{
    return markersAtLine(regel - 1) & 1 << mkBreekpunt;
}

void Sjabloonmemo::wisBreekpunt(int regel)
{
    markerDelete(regel - 1, mkBreekpunt);
}

void Sjabloonmemo::wisBreekpunten()
{
    markerDeleteAll(mkBreekpunt);
}

void Sjabloonmemo::zetLoopregel(int regel)
{
    // The mark of the previous place goes first, so at most one line has it.
    markerDeleteAll(mkLoopregel);
    if (regel > 0)
        markerAdd(regel - 1, mkLoopregel);
}

void Sjabloonmemo::keyPressEvent(QKeyEvent* toets)
{
    if (toets->keyCombination() == QKeyCombination(Qt::CTRL, Qt::Key_Space))
        return vulWoordAan();
    // Asked before the editor handles the key, which can close the tip. After Escape the tip stays
    // away.
    const bool hintStondEr = isCallTipActive() && toets->key() != Qt::Key_Escape;
    QsciScintilla::keyPressEvent(toets);
    // By now the character is in the text. A tip that was showing is worked out again after the
    // key, so it follows the cursor and goes when the list is left.
    if (hintStondEr || toets->text() == u"(" || toets->text() == u",")
        toonParameterhint();
}

void Sjabloonmemo::toonParameterhint()
{
    if (isReadOnly() || !dynamic_cast<SjabloonMemoStyler*>(lexer()))
        return;
    const long positie = SendScintilla(SCI_GETCURRENTPOS);
    const auto hint = Sjabloonkleuring::parameterhint(
        text(int(SendScintilla(SCI_POSITIONFROMLINE, cursorregel() - 1)), int(positie)));
    if (!hint) {
        SendScintilla(SCI_CALLTIPCANCEL);
        return;
    }
    // The hints are plain ASCII, so their character offsets are also the byte offsets that
    // Scintilla wants for the highlight.
    SendScintilla(SCI_CALLTIPSHOW, std::uintptr_t(positie), hint->tekst.toLatin1().constData());
    SendScintilla(SCI_CALLTIPSETHLT, static_cast<unsigned long>(hint->van), long(hint->tot));
}

void Sjabloonmemo::vulWoordAan()
{
    if (isReadOnly() || !dynamic_cast<SjabloonMemoStyler*>(lexer()))
        return;
    QStringList woorden = Sjabloonkleuring::trefwoorden(Sjabloonkleuring::tekstwaarde);
    // Scintilla expects a sorted list when it looks for the entry that matches the typed letters.
    woorden.sort();
    const long positie = SendScintilla(SCI_GETCURRENTPOS);
    SendScintilla(SCI_AUTOCSETSEPARATOR, ' ');
    // The first number is the part of the word before the cursor: after `_NA` it is 3, and
    // choosing an entry replaces those characters.
    SendScintilla(SCI_AUTOCSHOW, std::uintptr_t(positie - SendScintilla(SCI_WORDSTARTPOSITION, positie, 1L)),
                  woorden.join(u' ').toLatin1().constData());
}
