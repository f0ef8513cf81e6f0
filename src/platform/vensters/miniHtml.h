#pragma once
#include <QColor>
#include <QFont>
#include <QIcon>
#include <QString>
#include <functional>
#include <vector>

class QPainter;

// The few tags that texts in list cells, status bars and captions use: font (color, size in points, bgcolor), b, i, u,
// a href, img src="idx:N", br, blink. Anything else between angle brackets that begins with a letter is left out.
class MiniHtml
{
public:
    using Beelden = std::function<QIcon(int)>;

    MiniHtml(const QString& html, const QFont& font);

    // With a width the text goes on over several lines; without, a line that does not fit ends in "...".
    QSize grootte(int breedte = -1) const;
    // `tekstkleur`, when valid, goes before the colours of the text: selected rows must stay readable.
    void teken(QPainter& schilder, const QRect& vak, const QColor& standaard, const Beelden& beelden,
               Qt::Alignment uitlijning = Qt::AlignLeft, bool afbreken = false) const;
    // The address of the link at a point in the box, empty when there is none.
    QString ankerOp(const QRect& vak, QPoint punt, Qt::Alignment uitlijning = Qt::AlignLeft,
                    bool afbreken = false) const;

    bool knippert() const;
    // Leaves the blinking text out of what is drawn next; its room and its background stay.
    void doof() { gedoofd = true; }

    static QString kaal(const QString& html); // what a screen reader reads

private:
    struct Stuk {
        QString tekst;
        QFont font;
        QColor kleur, achtergrond;
        QString anker;
        int beeld = -1;
        bool nieuweRegel = false, knippert = false;
    };
    struct Geplaatst {
        const Stuk* stuk;
        QString tekst;
        int x, breedte;
    };
    struct Regel {
        std::vector<Geplaatst> stukken;
        int breedte = 0, stijging = 0, hoogte = 0;
    };
    std::vector<Regel> zet(int breedte, bool afbreken) const;
    static void kortIn(Regel& regel, int breedte);
    void verwerkTag(QStringView tag, Stuk& stijl, std::vector<Stuk>& buiten);
    int beeldmaat() const;

    QFont basis;
    std::vector<Stuk> stukken;
    bool gedoofd = false;
};
