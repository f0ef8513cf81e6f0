#include "aanvullen.h"
#include "platform/vensters/veilig.h"
#include <QKeyEvent>
#include <QLineEdit>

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
        }
        return false;
    }

    void vulAan()
    {
        const QString begin = veld->text();
        ClsTekstlijst* teksten = getypt && veld->cursorPosition() == begin.size() ? lijst() : nullptr;
        if (!teksten || begin.isEmpty())
            return;
        const QString gevonden = teksten->zoekVanaf(begin);
        if (gevonden.size() <= begin.size() || !gevonden.startsWith(begin, Qt::CaseInsensitive))
            return;
        veld->setText(gevonden);
        // The cursor stays at what was typed.
        veld->setSelection(int(gevonden.size()), int(begin.size() - gevonden.size()));
    }

    QLineEdit* veld;
    std::function<ClsTekstlijst*()> lijst;
    bool getypt = false;
};
} // namespace

void vulAanUit(QLineEdit* veld, std::function<ClsTekstlijst*()> lijst)
{
    new Aanvuller(veld, std::move(lijst));
}
