/*
 * Checks the layer that treats Qt objects as components with a class name and named properties.
 * klasseVan names one object, componentenVan gathers those of a whole form, and leesEigenschap and
 * zetEigenschap turn a property such as Caption or Hint into the Qt call that fits the object.
 */
#include "platform/vensters/componenten.h"
#include <QtWidgets>
#include <gtest/gtest.h>

namespace
{
// Q_OBJECT gives the class a name of its own in the meta-object, and in a .cpp it needs the moc
// include at the end.
class Eigenveld : public QLineEdit
{
    Q_OBJECT
};

// Names its class through Q_CLASSINFO, which goes before the C++ name.
class Sierpaneel : public QFrame
{
    Q_OBJECT
    Q_CLASSINFO("klasse", "TAdvPanel")
};
} // namespace

TEST(Componenten, ClassIsThatOfTheExactWidget)
{
    QLineEdit veld;
    Eigenveld eigen;
    Sierpaneel paneel;
    QPlainTextEdit memo;
    EXPECT_EQ(klasseVan(&veld), "TEdit");
    EXPECT_EQ(klasseVan(&eigen), "Eigenveld"); // a derived class is not a TEdit
    EXPECT_EQ(klasseVan(&paneel), "TAdvPanel");
    EXPECT_TRUE(isKlasse(&memo, "tmemo"));
    // A property on one object overrides the name of its class, so this memo alone changes.
    memo.setProperty("klasse", "TRichEdit");
    EXPECT_FALSE(isKlasse(&memo, "TMemo"));
}

TEST(Componenten, WalkVisitsWhatTheFormHoldsOnce)
{
    QMainWindow venster;
    auto* midden = new QWidget;
    venster.setCentralWidget(midden);
    auto* boek = new QTabWidget(midden);
    auto* pagina = new QWidget;
    boek->addTab(pagina, QStringLiteral("Personen"));
    auto* teller = new QSpinBox(pagina);
    auto* veld = new QLineEdit(pagina);
    auto* menu = venster.menuBar()->addMenu(QStringLiteral("&Bestand"));
    auto* actie = menu->addAction(QStringLiteral("&Openen"));

    const auto alles = componentenVan(&venster);
    for (QObject* gezocht : {static_cast<QObject*>(boek), static_cast<QObject*>(pagina), static_cast<QObject*>(teller),
                             static_cast<QObject*>(veld), static_cast<QObject*>(menu), static_cast<QObject*>(actie)})
        EXPECT_EQ(std::count(alles.begin(), alles.end(), gezocht), 1) << klasseVan(gezocht).toStdString();
    // The number box has a line edit of its own, which is none of the form's business.
    EXPECT_EQ(std::count_if(alles.begin(), alles.end(), [](QObject* o) { return isKlasse(o, "TEdit"); }), 1);

    EXPECT_EQ(klasseVan(pagina), "TTabSheet");
    // A page has no caption itself; the text ends up on its tab.
    zetEigenschap(pagina, Eigenschap::Caption, QStringLiteral("Persons"));
    EXPECT_EQ(boek->tabText(0), "Persons");
    EXPECT_EQ(leesEigenschap(menu, Eigenschap::Caption), "&Bestand");
}

TEST(Componenten, HintHasTwoHalves)
{
    QPushButton knop;
    // What stands before the bar becomes the tooltip, what follows the status tip; reading joins
    // them again.
    zetEigenschap(&knop, Eigenschap::Hint, QStringLiteral("Kwartierstaat|3"));
    EXPECT_EQ(knop.toolTip(), "Kwartierstaat");
    EXPECT_EQ(knop.statusTip(), "3");
    EXPECT_EQ(leesEigenschap(&knop, Eigenschap::Hint), "Kwartierstaat|3");

    QAction actie(QStringLiteral("&Afsluiten"));
    EXPECT_EQ(leesEigenschap(&actie, Eigenschap::Hint), ""); // not the text that the toolkit shows in its place
    actie.setToolTip(QStringLiteral("Programma afsluiten"));
    EXPECT_EQ(leesEigenschap(&actie, Eigenschap::Hint), "Programma afsluiten");
    // A property that the object does not have reads as empty.
    EXPECT_EQ(leesEigenschap(&actie, Eigenschap::Filter), "");
}

#include "componententest.moc"
