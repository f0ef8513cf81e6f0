#pragma once
#include <algorithm>
#include <cstddef>
#include <future>
#include <thread>
#include <vector>

// Long loops and sorts over all processors. The caller waits; what a part raises comes back to it.
namespace Parallel
{
inline unsigned processors() // asked once: the system reads a file for the answer
{
    static const unsigned aantal = std::max(1u, std::thread::hardware_concurrency());
    return aantal;
}

// Calls werk(begin, einde) for parts of 0 .. aantal; few elements stay on the calling thread.
template <typename Werk> void verdeel(std::size_t aantal, std::size_t minstensPerDeel, Werk&& werk)
{
    const std::size_t delen = std::clamp<std::size_t>(aantal / minstensPerDeel, 1, processors());
    std::vector<std::future<void>> lopend;
    for (std::size_t i = 1; i < delen; ++i)
        lopend.push_back(std::async(std::launch::async,
                                    [&werk, aantal, delen, i] { werk(aantal * i / delen, aantal * (i + 1) / delen); }));
    werk(std::size_t(0), aantal / delen);
    for (std::future<void>& deel : lopend)
        deel.get();
}

template <typename Iterator, typename Eerder>
void sorteer(Iterator begin, Iterator einde, Eerder eerder, unsigned delen = processors())
{
    if (delen < 2 || einde - begin < 10000)
        return std::sort(begin, einde, eerder);
    const Iterator midden = begin + (einde - begin) / 2;
    auto links = std::async(std::launch::async, [=] { sorteer(begin, midden, eerder, delen / 2); });
    sorteer(midden, einde, eerder, delen - delen / 2);
    links.get();
    std::inplace_merge(begin, midden, einde, eerder);
}
} // namespace Parallel
