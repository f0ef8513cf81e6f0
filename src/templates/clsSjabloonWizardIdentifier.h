#pragma once
#include <QString>
#include <map>

// The placeholders in the pieces from which the report wizard puts a template together. They are no tokens: the wizard
// writes the user's choice in their place. The wizard owns its list. Capitals count in a name.

struct ClsSjabloonWizardIdentifier {
    QString naam;
    int nummer = 0;
};

class ClsSjabloonWizardIdentifierLijst
{
public:
    bool bestaat(const QString& naam) const { return identifiers.contains(naam); }
    // 1 when it is new; -1, and nothing changes, when the name exists.
    int definieer(const ClsSjabloonWizardIdentifier& identifier)
    {
        return identifiers.try_emplace(identifier.naam, identifier).second ? 1 : -1;
    }
    ClsSjabloonWizardIdentifier& operator[](const QString& naam) { return identifiers[naam]; }

private:
    std::map<QString, ClsSjabloonWizardIdentifier> identifiers;
};

class ClsWizardTokens : public ClsSjabloonWizardIdentifierLijst
{
public:
    enum Nummer {
        bereik,
        sort1,
        sort2,
        sort3,
        kleur,
        linkKleur,
        visitKleur,
        hoverKleur,
        activeKleur,
        achtergrondkleur,
        tabelkleur,
        font,
        fontSize,
        par1
    };

    ClsWizardTokens()
    {
        int nummer = bereik;
        for (const char* naam : {"_WIZBEREIK", "_WIZSORT1", "_WIZSORT2", "_WIZSORT3", "_WIZKLEUR", "_WIZ_LINK_KLEUR",
                                 "_WIZ_VISIT_KLEUR", "_WIZ_HOVER_KLEUR", "_WIZ_ACTIVE_KLEUR", "_WIZBGKLEUR",
                                 "_WIZTBKLEUR", "_WIZFONT", "_WIZFONTSIZE", "_WIZPAR1"})
            definieer({QString::fromLatin1(naam), nummer++});
    }
};
