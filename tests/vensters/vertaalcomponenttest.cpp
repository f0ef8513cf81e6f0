/*
 * Builds a form with many kinds of widgets and follows its texts as it is shown, translated,
 * hidden and shown again. The form joins those texts into one string, so one comparison covers the
 * whole window. A small table written to disk supplies the translations; once it is loaded, hiding
 * gives Dutch and showing gives English.
 */
#include "hulp/testomgeving.h"
#include "services/clsVertaler.h"
#include "services/vensters/clsVensterbasis.h"
#include <QtWidgets>

namespace
{
class Formulier : public ClsVensterbasis
{
public:
    Formulier()
    {
        setWindowTitle(QStringLiteral("Persoon"));
        auto* indeling = new QVBoxLayout(this);
        for (QWidget* w :
             std::initializer_list<QWidget*>{overleden, dood, keuze, memo, eigenMemo, boom, eigenBoom, veld})
            indeling->addWidget(w);
        dood->setToolTip(QStringLiteral("Ja"));
        keuze->addItems({QStringLiteral("dood"), QStringLiteral("overleden"), QStringLiteral("Ede")});
        keuze->setCurrentIndex(1);
        memo->setReadOnly(true); // in the other one the user writes
        boom->addTopLevelItem(new QTreeWidgetItem({QStringLiteral("Ja")}));
        boom->topLevelItem(0)->addChild(new QTreeWidgetItem({QStringLiteral("dood")}));
        eigenBoom->addTopLevelItem(new QTreeWidgetItem({QStringLiteral("Ja")}));
        // This tag keeps the tree out of the translation: its Ja stays, where the one in boom
        // becomes Yes.
        eigenBoom->setProperty("Tag", 1);
        werkAf();
    }
    QString teksten() const
    {
        QStringList uit{windowTitle(), overleden->text(), dood->text(), dood->toolTip(), keuze->currentText()};
        for (int i = 0; i < keuze->count(); ++i)
            uit << keuze->itemText(i);
        uit << memo->toPlainText() << eigenMemo->toPlainText() << boom->topLevelItem(0)->text(0)
            << boom->topLevelItem(0)->child(0)->text(0) << eigenBoom->topLevelItem(0)->text(0) << veld->text();
        return uit.join(u'|');
    }
    // These are made before the constructor body runs, so the layout there can already use them.
    QLabel* overleden = new QLabel(QStringLiteral("overleden"), this);
    QCheckBox* dood = new QCheckBox(QStringLiteral("dood"), this);
    QComboBox* keuze = new QComboBox(this);
    QPlainTextEdit *memo = new QPlainTextEdit(QStringLiteral("Ja\nNee"), this),
                   *eigenMemo = new QPlainTextEdit(QStringLiteral("Ja"), this);
    QTreeWidget *boom = new QTreeWidget(this), *eigenBoom = new QTreeWidget(this);
    QLineEdit* veld = new QLineEdit(QStringLiteral("Ja"), this);
};
} // namespace

TEST(VertaalComponent, AWindowIsShownInTheLanguageAndHiddenInDutch)
{
    QFile tabel(testmap() + QStringLiteral("engels.atr"));
    ASSERT_TRUE(tabel.open(QIODevice::WriteOnly));
    // The Yes row would turn Ja into trap if a text were translated twice. Both dood and overleden
    // become dead, so the Dutch cannot be found back from the English alone.
    tabel.write("\"Persoon\" \"Person\"\r\n\"Ja\" \"Yes\"\r\n\"Yes\" \"trap\"\r\n\"dood\" \"dead\"\r\n"
                "\"overleden\" \"dead\"\r\n\"Ja\r\nNee\" \"Yes\r\nNo\"\r\n");
    tabel.close();

    Formulier formulier;
    int gewijzigd = 0;
    // Translating the items must not look like a new choice, so this count has to stay 0.
    QObject::connect(formulier.keuze, &QComboBox::currentIndexChanged, &formulier, [&] { ++gewijzigd; });
    const QString nederlands = formulier.teksten();
    const QString engels = QStringLiteral("Person|dead|dead|Yes|dead|dead|dead|Ede|Yes\nNo|Ja|Yes|dead|Ja|Ja");
    formulier.show();
    EXPECT_EQ(formulier.teksten(), nederlands);

    // A switch of language while the window is open, and one back.
    ClsVertaler::herstelComponent(&formulier);
    ASSERT_TRUE(ClsVertaler::laadVertaaltabel(tabel.fileName(), {}));
    ClsVertaler::vertaalComponent(&formulier);
    EXPECT_EQ(formulier.teksten(), engels);
    ClsVertaler::vertaalComponent(&formulier);
    EXPECT_EQ(formulier.teksten(), engels) << "a translated text is not translated again";

    formulier.hide();
    EXPECT_EQ(formulier.teksten(), nederlands) << "also of two texts with one translation";
    formulier.show();
    EXPECT_EQ(formulier.teksten(), engels);
    // The label now holds Yes instead of dead, so hiding must give Ja and not the overleden it
    // began with.
    formulier.overleden->setText(ClsVertaler::vertaal(QStringLiteral("Ja"))); // changed by code meanwhile
    formulier.hide();
    EXPECT_EQ(formulier.overleden->text(), QStringLiteral("Ja"));
    EXPECT_EQ(gewijzigd, 0);
    ClsVertaler::wisTabellen();
}
