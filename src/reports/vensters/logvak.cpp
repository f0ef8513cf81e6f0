#include "reports/vensters/logvak.h"
#include "services/vensters/nsStyle.h"
#include <QPlainTextEdit>
#include <QScrollBar>

namespace
{
constexpr int meesteLogregels = 20'000, langsteLogregel = 4'000, meesteTekensTegelijk = 1 << 20;
}

QFont vasteLetter()
{
    QFont letter = NsStyle::lettertype(NsStyle::geefLettergrootte());
    letter.setFamily(QStringLiteral("Courier New"));
    letter.setStyleHint(QFont::Monospace);
    return letter;
}

void schrijfInLogvak(QPlainTextEdit* vak, QStringView tekst)
{
    if (vak->maximumBlockCount() != meesteLogregels)
        vak->setMaximumBlockCount(meesteLogregels);
    QTextCursor einde(vak->document());
    einde.movePosition(QTextCursor::End);
    QString gebroken;
    int lengte = einde.positionInBlock();
    for (const QChar teken : tekst.right(meesteTekensTegelijk)) {
        lengte = teken == u'\n' ? 0 : lengte + 1;
        if (lengte > langsteLogregel && !teken.isLowSurrogate()) {
            gebroken += u'\n';
            lengte = 1;
        }
        gebroken += teken;
    }
    einde.insertText(gebroken);
    vak->setTextCursor(einde);
    vak->horizontalScrollBar()->setValue(0);
}
