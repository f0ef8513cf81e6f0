/*
 * Appends text to a log field and bounds what it holds. The end of the new text is broken into
 * lines of limited length and inserted, after which surplus old lines are removed. Undo is off,
 * because the document would otherwise remember what was removed.
 */
#include "reports/vensters/logvak.h"
#include "services/vensters/nsStyle.h"
#include <QPlainTextEdit>
#include <QScrollBar>
#include <QTextBlock>

namespace
{
constexpr int meesteLogregels = 20'000, langsteLogregel = 4'000, meesteTekensTegelijk = 1 << 20;
constexpr int meesteFouten = 1'000, teVeelTegelijk = 2'000;

// The oldest lines go, but not the errors: the first one is often the cause of all others.
void ruimOudeRegelsOp(QTextDocument* document)
{
    const int teVeel = document->blockCount() - meesteLogregels;
    // Cleaning goes in batches: 21,999 lines are left alone, while at 22,000 the oldest 2,000 go.
    // Since at most 1,000 errors return, each round shrinks the document.
    if (teVeel < teVeelTegelijk)
        return;
    QStringList fouten;
    QTextBlock regel = document->firstBlock();
    for (int i = 0; i < teVeel; ++i, regel = regel.next())
        if (fouten.size() < meesteFouten && regel.text().contains(QStringLiteral("Fout - ")))
            fouten << regel.text() + u'\n';
    QTextCursor oud(document);
    oud.setPosition(regel.position(), QTextCursor::KeepAnchor);
    oud.insertText(fouten.join(QString()));
}
} // namespace

QFont vasteLetter()
{
    QFont letter = NsStyle::lettertype(NsStyle::geefLettergrootte());
    letter.setFamily(QStringLiteral("Courier New"));
    letter.setStyleHint(QFont::Monospace);
    return letter;
}

void schrijfInLogvak(QPlainTextEdit* vak, QStringView tekst)
{
    vak->setUndoRedoEnabled(false);
    QTextCursor einde(vak->document());
    einde.movePosition(QTextCursor::End);
    QString gebroken;
    int lengte = einde.positionInBlock();
    for (const QChar teken : tekst.right(meesteTekensTegelijk)) {
        lengte = teken == u'\n' ? 0 : lengte + 1;
        // A low surrogate stays with its other half, so a break never splits a character.
        if (lengte > langsteLogregel && !teken.isLowSurrogate()) {
            gebroken += u'\n';
            lengte = 1;
        }
        gebroken += teken;
    }
    einde.insertText(gebroken);
    ruimOudeRegelsOp(vak->document());
    vak->setTextCursor(einde);
    vak->horizontalScrollBar()->setValue(0);
}
