#include "aanvullen.h"
#include "database/clsDatabase.h"
#include "database/clsPersonenLijst.h"
#include "platform/vensters/veilig.h"
#include <QKeyEvent>
#include <QLineEdit>
#include <QScopedValueRollback>
#include <utility>

namespace
{
// Whole words get no further words, and a number no further digits: who types "van" doesn't mean "van der".
bool isVervolg(const QString& begin, const QString& gevonden)
{
    const QChar laatste = begin.back(), volgende = gevonden[begin.size()];
    return laatste.isDigit() ? !volgende.isDigit() && volgende.isLetterOrNumber()
                             : !laatste.isLetter() || volgende.isLetter();
}

bool isVanAnderGeslacht(const QString& voornaam, const ClsPersoon& wie)
{
    const unsigned geslacht = wie.geslachtGet();
    if (geslacht == gsOnbekend)
        return false;
    const std::uint32_t id = Database->voornamen.zoekTekst(voornaam);
    bool komtVoor = false;
    for (const ClsPersoon* persoon : Database->personenlijst.allePersonen()) {
        if ((persoon->voornaamGet() != id && persoon->roepnaamGet() != id) || persoon->idGet() == wie.idGet())
            continue;
        if (persoon->geslachtGet() == geslacht || persoon->geslachtGet() == gsOnbekend)
            return false;
        komtVoor = true;
    }
    return komtVoor;
}

class Aanvuller : public QObject
{
public:
    Aanvuller(
        QLineEdit* veld, std::function<ClsTekstlijst*()> lijst,
        std::function<bool(const QString&)> past = [](const QString&) { return true; })
        : QObject(veld), veld(veld), lijst(std::move(lijst)), past(std::move(past))
    {
        veld->installEventFilter(this);
        connect(veld, &QLineEdit::textEdited, this, veilig("TFrmPersoon::autoAanvullen", [this] { vulAan(); }));
    }

private:
    bool eventFilter(QObject*, QEvent* gebeurtenis) override
    {
        // Only what is typed is completed: not what remains after a deletion, nor what was pasted.
        if (gebeurtenis->type() == QEvent::KeyPress) {
            const auto* toets = static_cast<QKeyEvent*>(gebeurtenis);
            getypt = !toets->text().isEmpty() && toets->text().front().isPrint();
            if (!veld->isModified()) // the program has filled it since
                voorstel.clear();
        }
        return false;
    }

    // The proposal shows the spelling of the list, which counts when the user takes it over whole. As soon as he types
    // on, his own letters are back.
    void vulAan()
    {
        if (bezig)
            return;
        const QString inVeld = veld->text(), vorige = std::exchange(voorstel, {});
        const qsizetype gelijk = std::min(eigen.size(), inVeld.size());
        const bool isVerder =
            !vorige.isEmpty() && inVeld.size() <= eigen.size() + getypt && inVeld.first(gelijk) == vorige.first(gelijk);
        eigen = isVerder ? eigen.first(gelijk) + inVeld.sliced(gelijk) : inVeld;
        const bool isGetypt = std::exchange(getypt, false) && veld->cursorPosition() == inVeld.size();
        ClsTekstlijst* teksten = isGetypt && !eigen.isEmpty() ? lijst() : nullptr;
        if (teksten)
            voorstel = teksten->zoekVanaf(eigen);
        if (voorstel.size() <= eigen.size() || !voorstel.startsWith(eigen, Qt::CaseInsensitive) ||
            !isVervolg(eigen, voorstel) || !past(voorstel))
            voorstel.clear();
        const QString nieuw = voorstel.isEmpty() ? eigen : voorstel;
        if (nieuw == inVeld)
            return;
        // As one change that can be undone, not as a text put there. The cursor stays at what was typed.
        const QScopedValueRollback vult(bezig, true);
        const int cursor = veld->cursorPosition();
        veld->setSelection(0, int(inVeld.size()));
        veld->insert(nieuw);
        if (voorstel.isEmpty())
            veld->setCursorPosition(cursor);
        else
            veld->setSelection(int(nieuw.size()), int(eigen.size() - nieuw.size()));
    }

    QLineEdit* veld;
    std::function<ClsTekstlijst*()> lijst;
    std::function<bool(const QString&)> past;
    QString eigen, voorstel; // what the user typed, and the text of the list that the field shows instead
    bool getypt = false, bezig = false;
};
} // namespace

void vulAanUit(QLineEdit* veld, std::function<ClsTekstlijst*()> lijst)
{
    new Aanvuller(veld, std::move(lijst));
}

void vulVoornaamAan(QLineEdit* veld, std::function<ClsPersoon()> wie)
{
    new Aanvuller(
        veld, [] { return Database ? &Database->voornamen : nullptr; },
        [wie = std::move(wie)](const QString& naam) { return !isVanAnderGeslacht(naam, wie()); });
}
