/*
 * Shows the groups of the current person on a tab page, with the members of the selected group
 * beside them. Signals about the groups, the person shown and the closing of the tree drive it:
 * toonGroepen reads the groups again, then toonGroepPersonen follows the selected row. A row
 * number in the grid is an index in groepen, so both have to change together. The context menus
 * are filled by whoever listens to menuOpent.
 */
#include "selection/sCmpPaginaGroepen.h"
#include "database/boomsignalen.h"
#include "database/groepBezig.h"
#include "database/groepsleden.h"
#include "persons/clsPersoonHoofdvenster.h"
#include "persons/vensters/zweefsamenvatting.h"
#include "platform/vensters/veilig.h"
#include "selection/nsGroepen.h"
#include "selection/vensters/ledenlijst.h"
#include "services/clsVertaler.h"
#include "settings/nsProgrammaInstellingen.h"
#include "ui_sCmpPaginaGroepen.h"
#include <QtWidgets>

using namespace Qt::StringLiterals;

TCmpPaginaGroepen::TCmpPaginaGroepen(QTabWidget* boek, QWidget* pagina)
    : QWidget(pagina), ui(std::make_unique<Ui::CmpPaginaGroepen>()), boek(boek)
{
    ui->setupUi(this);
    // The widget becomes a direct child of pagina, which toonGroepen counts on when it looks up
    // its tab through parentWidget().
    auto* indeling = new QVBoxLayout(pagina);
    indeling->setContentsMargins({});
    indeling->addWidget(this);
    ui->splitGroep->onthoudIn(NsProgrammaSettings::MainScreen.GroupPanelTop, 0); // the members need the room
    leden = new Ledenlijst(ui->GrdGroepPersonen);
    connect(leden, &Ledenlijst::gewijzigd, this, [this] { ui->pnlGroepPersonen->setTitle(leden->kop()); });

    Rooster* const lijst = ui->GrdGroep;
    richtGroepenlijstIn(lijst, groepen);
    lijst->onLeeg = [] { return ClsVertaler::vertaal(u"Gebruik rechtermuisknop voor het toevoegen aan een groep"_s); };
    // Puts the name of the group on the first line and asks for at most 20 conditions below it.
    metToelichting(lijst, [this](int rij) {
        constexpr int hoogstensRegels = 20;
        const ClsGroepRecord& groep = groepen.at(std::size_t(rij));
        return (QStringList(groepsnaam(*Database, groep)) + NsGroepen::definitie(*Database, groep.id, hoogstensRegels))
            .join(u'\n');
    });
    connect(lijst, &Rooster::rijGekozen, this,
            veilig("TCmpPaginaGroepen::toonGroepPersonen", [this] { toonGroepPersonen(); }));
    lijst->onMenu = [this](QMenu& menu) { Q_EMIT menuOpent(menu, persoonId); };
    // Without a chosen member the id is 0, and nobody is asked to fill the menu.
    ui->GrdGroepPersonen->onMenu = [this](QMenu& menu) {
        if (const qint64 lid = ui->GrdGroepPersonen->gekozen().id)
            Q_EMIT menuOpent(menu, std::uint32_t(lid));
    };

    volgGroepen(this, [this] { toonGroepen(); });
    connect(&boomsignalen(), &Boomsignalen::persoonGetoond, this,
            veilig("TCmpPaginaGroepen::toonGroepen", [this] { toonGroepen(); }));
    // Person ids can recur in another tree. With persoonId back at 0, person 1 of the next tree
    // counts as a different person from person 1 of this one.
    connect(&boomsignalen(), &Boomsignalen::stamboomSluit, this, [this] {
        groepen.clear();
        persoonId = 0;
        ui->GrdGroep->zetAantalRijen(0);
    });
}

TCmpPaginaGroepen::~TCmpPaginaGroepen() = default;

// Answers a copy. The upper bound matters too: toonGroepen refills groepen before the grid is
// refreshed, so the current row can briefly lie beyond the end.
ClsGroepRecord TCmpPaginaGroepen::gekozenGroep() const
{
    const int rij = ui->GrdGroep->huidigeRij();
    return rij >= 0 && rij < std::ssize(groepen) ? groepen[std::size_t(rij)] : ClsGroepRecord();
}

// Catches up with what toonGroepPersonen skipped while the page was hidden.
void TCmpPaginaGroepen::showEvent(QShowEvent*)
{
    voerVeiligUit("TCmpPaginaGroepen::showEvent", [this] { toonGroepPersonen(); });
}

void TCmpPaginaGroepen::toonGroepen()
{
    // Keeps the former id, so that the grid can be told below whether the rows belong to another
    // person or are a new reading of the same one's.
    const std::uint32_t vorige = std::exchange(persoonId, huidigePersoon ? huidigePersoon->persoonId : 0);
    Database->leesGroepenVanPersoon(persoonId, groepen);
    // Looked up anew on each call, so the page may change places among the tabs. The title reads
    // "Groepen 3" for three groups and plain "Groepen" for none.
    const int tab = boek->indexOf(parentWidget());
    boek->setTabText(tab,
                     ClsVertaler::vertaal(u"Groepen"_s) + (groepen.empty() ? QString() : u" %1"_s.arg(groepen.size())));
    ui->pnlGroep->setTitle(metAantal(u"Groepen"_s, groepen.size()));
    ui->GrdGroep->ververs(groepen.size(), persoonId != vorige);
    // Has to come after the refresh, because it asks the grid for its current row.
    toonGroepPersonen();
}

// The members are listed only while somebody can see them.
void TCmpPaginaGroepen::toonGroepPersonen()
{
    // Without a selected group this passes id 0. While groepBezig is set the list is left as it
    // is.
    if (Database && isVisible() && !groepBezig)
        leden->toonGroep(gekozenGroep().id);
}
