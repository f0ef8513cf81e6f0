#pragma once
#include "hulp/sjabloonfamilie.h"
#include "reports/standaardsjablonen.h"
#include "settings/nsKwistelFolder.h"
#include <QTextDocumentFragment>

// The test family with the standard templates installed, for tests of what a reader sees in a report.
class Rapportproef : public Sjabloonfamilie
{
public:
    Rapportproef() { plaatsStandaardsjablonen(); }

    // Runs a template file, which must end well and without a warning.
    void draaiBestand(const QString& pad, bool moetSlagen = true)
    {
        vooraf = [&](RapportLoop& nieuw) { nieuw.rapportSjabloonnaam = pad; };
        draai({});
        if (moetSlagen) {
            EXPECT_EQ(status(), rsKlaar) << log.toStdString();
            EXPECT_FALSE(log.contains(u"Waarschuwing")) << log.toStdString();
        }
    }

    // A line for each paragraph, row and box, with white space as a browser shows it.
    static QString leesbaar(QString html)
    {
        html.remove(0, html.indexOf(u"<body>"));
        html.truncate(html.indexOf(u"<footer>"));
        html.replace("</th>", ": ").replace("&ensp;", " ").replace("<p", "<div><p");
        QStringList regels;
        for (QString regel : html.split(QRegularExpression("</(p|li|tr|h1|h2|div)>|<div>"))) {
            regel = QTextDocumentFragment::fromHtml(regel.remove(QRegularExpression("<[^>]*>"))).toPlainText();
            if (!regel.simplified().isEmpty())
                regels << regel.simplified();
        }
        return regels.join(u'\n') + u'\n';
    }
};
