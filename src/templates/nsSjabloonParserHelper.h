#pragma once
#include <QString>
#include <QStringList>
#include <cstdint>

class ClsSjabloonSetEvents;
class Exportbestanden;

// What the interpreter and the preprocessor need that doesn't depend on the state of a run. The functions that fill
// sets with relatives stand in sets/verwanten.h. Nothing here reports a message; every thread may call it.
namespace NsSjabloonParserHelper
{
// ---- the filters behind a value; they change it in place

void filterSpatie(QString& waarde);
void filterAfkorting(QString& waarde);
void filterDeeltekst(int eerste, int laatste, QString& waarde); // from 1; 0 and below count from the end
void filterVulLinks(QChar vulteken, int lengte, QString& waarde);
void filterVulRechts(QChar vulteken, int lengte, QString& waarde);
void filterPad(QString& waarde);

// ---- ancestor numbers: decimal numerals of any length. A text that is no numeral stays as it is.

QString halveerGetaltekst(const QString& getal);
QString verdubbelGetaltekst(const QString& getal, int erbij);  // plus 0 or 1
int vergelijkGetalteksten(const QString& a, const QString& b); // the shorter is the smaller: -1, 0 or 1
QString filterKwartierKind(const QString& waarde);
QString filterKwartierVader(const QString& waarde);
QString filterKwartierMoeder(const QString& waarde);

// ---- texts

// A packed date by a picture such as "DDD D MMMM YYYY"; without a picture as the report settings want it.
QString datumTijdTekst(std::uint32_t datum, const QString& patroon);

// Copies the files that a text names, as in $MATERIAAL\foto.jpg", into a folder, and puts the names of the copies in
// the text. Only files of the tree's own folders are taken: the text may come from anybody's GEDCOM file. Answers what
// to tell the user of those that the disk refused.
QStringList kopieerPadMacroBestanden(QString& tekst, const QString& doelmap, const QStringList& eigenMappen,
                                     Exportbestanden& bestanden);

// Adds the pieces of a text as events without a date. `grootste` -1: no limit. `behoud`: delimiters stay in the pieces.
void splitsTekstInEvents(ClsSjabloonSetEvents& set, const QString& tekst, int kleinste, int grootste,
                         const QString& scheidingstekens, bool behoud);
bool isScheidingsteken(QStringView tekst, const QString& scheidingstekens, qsizetype positie); // from 1

// ---- operands of variables and comparisons

enum eOperandsoort : int { osGetal = 0, osTekst = 3 };
int tekstNaarGetal(int& getal, const QString& tekst); // an eOperandsoort; the number of a text is 0
void maakOperandenGelijk(int& getal1, const QString& tekst1, int& soort1, int& getal2, const QString& tekst2,
                         int& soort2);

// ---- tokens for stored kinds, 0 for an unknown one

int relatievormToken(int vorm);
int kindsoortToken(int soort);
int feitsoortToken(int soort); // of a relation's event: civil, church, banns
int getuigeToken(int koppelingtype, int soort);

// ---- types, and the words of messages

constexpr bool isStuurtokentype(int tokentype) // all but the six that yield or shape a value
{
    return tokentype < 1 || tokentype > 6;
}
QString hoofdtelwoord(int getal);
QString rangtelwoord(int getal);
QString parametertypeTekst(int parametertype);
QString tokentypeTekst(int tokentype);
} // namespace NsSjabloonParserHelper
