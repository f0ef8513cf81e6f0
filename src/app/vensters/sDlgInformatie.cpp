/*
 * Fills the about box in two steps. The constructor sets what stays the same: colours, title font,
 * the table of rights with its links, and the event filter on three labels. `FormShow` adds what
 * is looked up or drawn anew at a showing: both version numbers, the year and the shuffled list of
 * projects. A link goes out through `buitenwereld()`, while a click on one of the filtered labels
 * ends the box.
 */
#include "sDlgInformatie.h"
#include "platform/buitenwereld.h"
#include "platform/vensters/pictogram.h"
#include "platform/vensters/veilig.h"
#include "services/clsVertaler.h"
#include "services/vensters/nsStyle.h"
#include "settings/nsProgrammaInstellingen.h"
#include "storage/clsKwistelVersie.h"
#include "ui_sDlgInformatie.h"
#include <QtWidgets>

namespace
{
// In a new order at each showing: none comes first.
const QStringList& fundament()
{
    // Built at the first call and shared after that, so a caller that wants another order has to
    // shuffle a copy.
    static const QStringList projecten{
        QStringLiteral("Qt, waarmee de vensters zijn gemaakt"), QStringLiteral("ICU, dat namen op volgorde zet"),
        QStringLiteral("libzip en zlib, voor veiligheidskopieën"), QStringLiteral("libjpeg, voor de foto's"),
        QStringLiteral("GCC en CMake, die alles bouwen")};
    return projecten;
}

// The names are read as UTF-8 because of the © in them, the addresses as Latin-1.
constexpr struct {
    const char* project;
    const char* adres;
} rechten[] = {
    {"Qt © The Qt Company", "https://www.qt.io"},
    {"ICU © Unicode, Inc.", "https://icu.unicode.org"},
    {"libzip © Dieter Baron, Thomas Klausner", "https://libzip.org"},
    {"zlib © Jean-loup Gailly, Mark Adler", "https://zlib.net"},
};

// Labels and panels paint their background with `Window`, text fields with `Base`; both get the
// same colour, so that it works for either kind.
void zetKleur(QWidget* vlak, const QColor& achter, const QColor& tekst = Kleur::tekst)
{
    QPalette kleuren = vlak->palette();
    kleuren.setColor(QPalette::Window, achter);
    kleuren.setColor(QPalette::Base, achter);
    kleuren.setColor(QPalette::WindowText, tekst);
    vlak->setPalette(kleuren);
}

void vul(QPlainTextEdit* memo, const QStringList& regels)
{
    memo->setPlainText(regels.join(u'\n'));
    memo->document()->setDocumentMargin(0);
    // Each entry counts as one line: five of them at a line spacing of 20 make 104. There is no
    // scroll bar to reach anything that falls below.
    memo->setFixedHeight(int(regels.size()) * memo->fontMetrics().lineSpacing() + 4);
    memo->setVerticalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
}
} // namespace

TDlgInformatie::TDlgInformatie(QWidget* eigenaar) : ClsVensterbasis(eigenaar, Rand::geen), ui(new Ui::DlgInformatie)
{
    bouw(*ui);
    zetKleur(ui->Panel1, Kleur::paneel);
    zetKleur(ui->Panel2, Kleur::paneel);
    zetKleur(ui->Panel3, Qt::black, Qt::white);
    zetKleur(ui->Panel4, QColor(0xF0F0F0));
    ui->Image1->setPixmap(pictogram("kwistel", NsStyle::schaal(64)));
    QFont titel = NsStyle::lettertype(NsStyle::geefKopLettergrootte() * NsStyle::geefSchaalfactor() * 1.2);
    titel.setBold(true);
    ui->lblTitel->setFont(titel);
    const auto opent = [this](QLabel* label, const QString& adres) {
        label->setText(QStringLiteral("<a href=\"%1\">%2</a>").arg(adres, QUrl(adres).host()));
        connect(label, &QLabel::linkActivated, this,
                veilig("link", [](const QString& a) { buitenwereld().open(QUrl(a)); }));
    };
    for (const auto& [project, adres] : rechten) {
        // Taken before the first label is added, because that makes the grid grow; the link has to
        // land in the same row.
        const int rij = ui->rechten->rowCount();
        ui->rechten->addWidget(new QLabel(QString::fromUtf8(project)), rij, 0);
        auto* link = new QLabel;
        opent(link, QString::fromLatin1(adres));
        ui->rechten->addWidget(link, rij, 1);
    }
    const QString& website = NsProgrammaSettings::WebAddress.Program;
    // Without an address the label would hold an empty link, so it is hidden.
    ui->lblStichtingKwistel->setVisible(!website.isEmpty());
    opent(ui->lblStichtingKwistel, website);
    for (QWidget* label : {ui->lblVersieNummer, ui->lblRapportModule, ui->lblCopyright})
        label->installEventFilter(this);
}

TDlgInformatie::~TDlgInformatie() = default;

void TDlgInformatie::FormShow()
{
    const ClsKwistelVersie rapporten(buitenwereld().programmamap() + QStringLiteral("rapporten.kplg"));
    ui->lblVersieNummer->setText(ClsVertaler::vertaal(QStringLiteral("Kwistel-versie")) + u' ' +
                                 ClsKwistelVersie::vanProgramma().alsTekst(QStringLiteral("-")));
    ui->lblRapportModule->setText(ClsVertaler::vertaal(QStringLiteral("Rapportversie")) + u' ' +
                                  rapporten.alsVersienummer());
    ui->lblCopyright->setText(QStringLiteral("© Kwistel ") + buitenwereld().vandaag().toString(QStringLiteral("yyyy")));
    QStringList projecten = fundament();
    std::shuffle(projecten.begin(), projecten.end(), *QRandomGenerator::global());
    vul(ui->Memo, projecten);
    vul(ui->Memo1, {QStringLiteral("iedereen die in archieven en kerkboeken bewaart en ontsluit"),
                    QStringLiteral("de makers van Debian, dat al deze programma's bijeenbrengt")});
    ui->ButOK->setFocus();
}

// A click on one of the texts that stand by themselves closes the box.
bool TDlgInformatie::eventFilter(QObject* object, QEvent* gebeurtenis)
{
    // Only the three labels given this filter in the constructor come here, so a click on a link
    // leaves the box open. The event still goes on to the base class.
    if (gebeurtenis->type() == QEvent::MouseButtonRelease)
        zetModaalResultaat(mrAnnuleer);
    return ClsVensterbasis::eventFilter(object, gebeurtenis);
}
