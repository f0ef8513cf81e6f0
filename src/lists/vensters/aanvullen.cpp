#include "aanvullen.h"
#include "platform/vensters/veilig.h"
#include <QKeyEvent>
#include <QLineEdit>
#include <QScopedValueRollback>
#include <utility>

namespace
{
class Aanvuller : public QObject
{
public:
    Aanvuller(QLineEdit* veld, std::function<ClsTekstlijst*()> lijst)
        : QObject(veld), veld(veld), lijst(std::move(lijst))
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
        } else if (gebeurtenis->type() == QEvent::FocusIn) {
            vorige = veld->text();
        }
        return false;
    }

    void vulAan()
    {
        const QString begin = veld->text();
        const bool isGetypt = std::exchange(getypt, false) && !bezig;
        ClsTekstlijst* teksten = isGetypt && veld->cursorPosition() == begin.size() ? lijst() : nullptr;
        if (!teksten || begin.isEmpty())
            return;
        const QString gevonden = teksten->zoekVanaf(begin);
        if (gevonden.size() <= begin.size() || !gevonden.startsWith(begin, Qt::CaseInsensitive))
            return;
        // Who types the same text again, with other capitals, corrects it.
        if (gevonden == vorige && !gevonden.startsWith(begin))
            return;
        // As one change that can be undone, not as a text put there.
        const QScopedValueRollback vult(bezig, true);
        veld->setSelection(0, int(begin.size()));
        veld->insert(gevonden);
        // The cursor stays at what was typed.
        veld->setSelection(int(gevonden.size()), int(begin.size() - gevonden.size()));
    }

    QLineEdit* veld;
    std::function<ClsTekstlijst*()> lijst;
    QString vorige; // what the field had when the user came
    bool getypt = false, bezig = false;
};
} // namespace

void vulAanUit(QLineEdit* veld, std::function<ClsTekstlijst*()> lijst)
{
    new Aanvuller(veld, std::move(lijst));
}
