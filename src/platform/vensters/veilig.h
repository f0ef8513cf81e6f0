#pragma once
#include <QString>
#include <functional>
#include <type_traits>
#include <utility>

// Every handler of a window is bound through veilig: an exception shows its message, is noted under the handler's name,
// and the program goes on.
void voerVeiligUit(const char* naam, const std::function<void()>& handeling);
// The same from inside a catch of one's own.
void meldGevangen(const char* naam);

// While this lives, errors are noted and not shown. A window that is drawn can't wait for an answer: a message in the
// middle of that would draw it again, without end.
class Stilte
{
public:
    Stilte();
    ~Stilte();
    Stilte(const Stilte&) = delete;
    Stilte& operator=(const Stilte&) = delete;

private:
    const bool vorige;
};

// Who shows the message; without one it goes to the standard error output.
void zetFoutmelder(std::function<void(const QString&)> melder);

template <typename Functie> struct VeiligeHandler {
    const char* naam;
    Functie functie;

    template <typename... Argumenten> void operator()(Argumenten&&... argumenten) const
    {
        // As in Qt, a handler may leave out the arguments that the signal brings.
        if constexpr (std::is_invocable_v<const Functie&, Argumenten...>)
            voerVeiligUit(naam, [&] { functie(std::forward<Argumenten>(argumenten)...); });
        else
            voerVeiligUit(naam, [this] { functie(); });
    }
};

template <typename Functie> VeiligeHandler<Functie> veilig(const char* naam, Functie functie)
{
    return {naam, std::move(functie)};
}
