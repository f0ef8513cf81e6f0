#pragma once
#include <QProxyStyle>
#include <QStyleOption>

// How the program's controls are drawn: flat, thin lines, one accent colour. It follows the palette of each control, so
// that colours set on a field still hold. Colours come from Kleur, sizes from the font size.
class KwistelStijl : public QProxyStyle
{
    Q_OBJECT
public:
    KwistelStijl();

    using QProxyStyle::polish;
    void polish(QWidget* control) override;
    QPalette standardPalette() const override;
    QIcon standardIcon(StandardPixmap beeld, const QStyleOption* optie, const QWidget* control) const override;
    int pixelMetric(PixelMetric maat, const QStyleOption* optie, const QWidget* control) const override;
    int styleHint(StyleHint vraag, const QStyleOption* optie, const QWidget* control,
                  QStyleHintReturn* uitvoerig) const override;
    QSize sizeFromContents(ContentsType soort, const QStyleOption* optie, const QSize& inhoud,
                           const QWidget* control) const override;
    QRect subElementRect(SubElement deel, const QStyleOption* optie, const QWidget* control) const override;
    QRect subControlRect(ComplexControl soort, const QStyleOptionComplex* optie, SubControl deel,
                         const QWidget* control) const override;
    void drawPrimitive(PrimitiveElement deel, const QStyleOption* optie, QPainter* p,
                       const QWidget* control) const override;
    void drawControl(ControlElement deel, const QStyleOption* optie, QPainter* p,
                     const QWidget* control) const override;
    void drawComplexControl(ComplexControl soort, const QStyleOptionComplex* optie, QPainter* p,
                            const QWidget* control) const override;

private:
    void tekenSchuif(const QStyleOptionSlider* schuif, QPainter* p, const QWidget* control) const;
    void tekenGroep(const QStyleOptionGroupBox* groep, QPainter* p, const QWidget* control) const;
};
