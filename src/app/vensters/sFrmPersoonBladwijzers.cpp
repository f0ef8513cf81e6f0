#include "bladwijzerstrook.h"
#include "database/clsDatabase.h"
#include "database/nsEigenschappen.h"
#include "persons/clsPersoonHoofdvenster.h"
#include "platform/vensters/veilig.h"
#include "sDlgBladwijzer.h"
#include "sFrmPersoon.h"
#include "services/clsVertaler.h"
#include "services/nsKwistel.h"
#include "services/vensters/schermhulp.h"
#include <QtWidgets>

using namespace Qt::StringLiterals;

namespace
{
std::vector<ClsBladwijzer>& lijst()
{
    return NsEigenschappen::waarden.bladwijzers;
}

QString omschrijving(int persoonId)
{
    return Database->geefPersoonOmschrijving(Database->geefPersoon(static_cast<std::uint32_t>(persoonId)), false,
                                             false);
}
} // namespace

void TFrmPersoon::bouwBladwijzers()
{
    pagTabPersoon = new Bladwijzerstrook(this);
    pagTabPersoon->setObjectName(u"pagTabPersoon"_s);
    pagTabPersoon->setContextMenuPolicy(Qt::CustomContextMenu);
    pagTabPersoon->setToolTip(u"Gebruik rechtermuisknop voor bladwijzermenu"_s);
    layout()->addWidget(pagTabPersoon);
    connect(pagTabPersoon, &Bladwijzerstrook::persoonGekozen, this,
            veilig("TFrmPersoon::pagTabPersoonChange", [this](std::uint32_t id) { gaNaarPersoon(id); }));
    connect(pagTabPersoon, &Bladwijzerstrook::verplaatst, this,
            veilig("TFrmPersoon::pagTabPersoonDragDrop", [this] { bladwijzersVeranderd(); }));
    connect(pagTabPersoon, &QWidget::customContextMenuRequested, this,
            veilig("TFrmPersoon::pupTabPersonPopup", [this](const QPoint& plaats) { pupTabPersonPopup(plaats); }));
}

// Persons that are gone take their bookmark along; a caption that was the person's own description stays so.
void TFrmPersoon::volgBladwijzers()
{
    if (Database) {
        std::erase_if(lijst(), [](const ClsBladwijzer& bladwijzer) {
            return !Database->geefPersoonPointer(static_cast<std::uint32_t>(bladwijzer.persoonId));
        });
        for (ClsBladwijzer& bladwijzer : lijst())
            if (bladwijzer.isNaamregel)
                bladwijzer.titel = omschrijving(bladwijzer.persoonId);
    }
    pagTabPersoon->vul();
    pagTabPersoon->toonPersoon(huidigePersoon ? huidigePersoon->persoonId : 0);
    pagTabPersoon->setVisible(Database && !lijst().empty());
}

void TFrmPersoon::bladwijzersVeranderd()
{
    NsEigenschappen::bladwijzersGewijzigd = true;
    Database->bewaarEigenschappen();
    volgBladwijzers();
    menuStatusBijwerken();
}

ClsBladwijzer* TFrmPersoon::zoekBladwijzer(std::uint32_t persoonId) const
{
    for (ClsBladwijzer& bladwijzer : lijst())
        if (static_cast<std::uint32_t>(bladwijzer.persoonId) == persoonId)
            return &bladwijzer;
    return nullptr;
}

// The dialog takes the focus from a field, whose text may change the list of bookmarks before the answer comes.
bool TFrmPersoon::bewerkBladwijzer(ClsBladwijzer& bladwijzer)
{
    const auto wie = std::uint32_t(bladwijzer.persoonId);
    const bool isNieuw = !zoekBladwijzer(wie);
    TDlgBladwijzer dialoog(this, bladwijzer);
    if (dialoog.ShowModal() != mrOk)
        return false;
    ClsBladwijzer* const nu = isNieuw ? &bladwijzer : zoekBladwijzer(wie);
    if (!nu)
        return false;
    dialoog.geefBladwijzer(*nu);
    nu->isNaamregel = nu->titel == omschrijving(nu->persoonId);
    return true;
}

void TFrmPersoon::MenuPersoonMaakTabClick()
{
    if (zoekBladwijzer(huidigePersoon->persoonId))
        return;
    ClsBladwijzer nieuw;
    nieuw.kleur = 0; // black
    nieuw.persoonId = static_cast<int>(huidigePersoon->persoonId);
    nieuw.titel = omschrijving(nieuw.persoonId);
    if (!bewerkBladwijzer(nieuw))
        return;
    lijst().push_back(nieuw);
    bladwijzersVeranderd();
}

void TFrmPersoon::MenuPersoonBewerkTabClick()
{
    ClsBladwijzer* bladwijzer = zoekBladwijzer(huidigePersoon->persoonId);
    if (bladwijzer && bewerkBladwijzer(*bladwijzer))
        bladwijzersVeranderd();
}

void TFrmPersoon::MenuPersoonVerwijderTabNietClick()
{
    if (ClsBladwijzer* bladwijzer = zoekBladwijzer(huidigePersoon->persoonId)) {
        bladwijzer->vast = !bladwijzer->vast;
        bladwijzersVeranderd();
    }
}

void TFrmPersoon::verwijderBladwijzers(const std::function<bool(const ClsBladwijzer&)>& welke)
{
    if (std::erase_if(lijst(), [&](const ClsBladwijzer& bladwijzer) { return !bladwijzer.vast && welke(bladwijzer); }))
        bladwijzersVeranderd();
}

void TFrmPersoon::MenuPersoonVerwijderTabClick()
{
    const int id = static_cast<int>(huidigePersoon->persoonId);
    verwijderBladwijzers([id](const ClsBladwijzer& bladwijzer) { return bladwijzer.persoonId == id; });
}

void TFrmPersoon::Alletabsverwijderen1Click()
{
    verwijderBladwijzers([](const ClsBladwijzer&) { return true; });
}

// The commands act on the tab under the mouse.
void TFrmPersoon::pupTabPersonPopup(const QPoint& plaats)
{
    const int tab = pagTabPersoon->tabAt(plaats);
    QMenu pupTabPerson(this);
    for (const ClsBladwijzer& bladwijzer : lijst()) {
        const auto id = static_cast<std::uint32_t>(bladwijzer.persoonId);
        QAction* keuze = pupTabPerson.addAction(alsBijschrift(bladwijzer.titel));
        keuze->setCheckable(true);
        keuze->setChecked(huidigePersoon && huidigePersoon->persoonId == id);
        connect(keuze, &QAction::triggered, this,
                veilig("TFrmPersoon::MitTabPersoon1Click", [this, id] { gaNaarPersoon(id); }));
    }
    pupTabPerson.addSeparator();
    const auto opdracht = [&](const QString& text, bool kan, const std::function<void()>& uitvoeren) {
        QAction* keuze = pupTabPerson.addAction(ClsVertaler::vertaal(text));
        keuze->setEnabled(kan && !alleenLezenModus);
        connect(keuze, &QAction::triggered, this, veilig("TFrmPersoon::pupTabPersonPopup", uitvoeren));
        return keuze;
    };
    const std::uint32_t wie = pagTabPersoon->tabData(tab).toUInt(); // the list may change while the menu is open
    const ClsBladwijzer* const onderMuis = zoekBladwijzer(wie);
    QAction* vast = opdracht(u"Bladwijzer niet verwijderen"_s, onderMuis, [this, wie] {
        if (ClsBladwijzer* bladwijzer = zoekBladwijzer(wie)) {
            bladwijzer->vast = !bladwijzer->vast;
            bladwijzersVeranderd();
        }
    });
    vast->setCheckable(true);
    vast->setChecked(onderMuis && onderMuis->vast);
    pupTabPerson.addSeparator();
    QAction* bewerk = opdracht(u"Bladwijzer bewerken"_s, onderMuis, [this, wie] {
        if (ClsBladwijzer* bladwijzer = zoekBladwijzer(wie); bladwijzer && bewerkBladwijzer(*bladwijzer))
            bladwijzersVeranderd();
    });
    QAction* verwijder = opdracht(u"Bladwijzer verwijderen"_s, onderMuis && !onderMuis->vast, [this, wie] {
        verwijderBladwijzers([wie](const ClsBladwijzer& b) { return std::uint32_t(b.persoonId) == wie; });
    });
    for (const auto& [keuze, naam] : {std::pair{vast, "MenuPersoonVerwijderTabNiet"},
                                      {bewerk, "MenuPersoonBewerkTab"},
                                      {verwijder, "MenuPersoonVerwijderTab"}}) {
        keuze->setShortcut(actie(naam)->shortcut());
        keuze->setShortcutVisibleInContextMenu(true);
    }
    opdracht(u"Alle bladwijzers verwijderen"_s,
             std::any_of(lijst().begin(), lijst().end(), [](const ClsBladwijzer& b) { return !b.vast; }),
             [this] { Alletabsverwijderen1Click(); });
    pupTabPerson.exec(pagTabPersoon->mapToGlobal(plaats));
}
