#pragma once
#include <csignal>
#include <functional>
#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

// Another copy of the program: does something, tells that it has, and goes on living until it is killed.
class AnderProces
{
public:
    explicit AnderProces(const std::function<void()>& werk)
    {
        int buis[2];
        if (::pipe(buis) != 0)
            return;
        pid = ::fork();
        if (pid == 0) {
            werk();
            (void)!::write(buis[1], "x", 1);
            for (;;)
                ::pause();
        }
        char teken = 0;
        ::close(buis[1]);
        EXPECT_EQ(::read(buis[0], &teken, 1), 1);
        ::close(buis[0]);
    }
    ~AnderProces() { vermoord(); }
    void vermoord()
    {
        if (pid <= 0)
            return;
        ::kill(pid, SIGKILL);
        ::waitpid(std::exchange(pid, -1), nullptr, 0);
    }

private:
    pid_t pid = -1;
};
