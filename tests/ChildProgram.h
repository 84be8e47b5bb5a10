#pragma once

#include <csignal>
#include <string>
#include <vector>

#include <fcntl.h>
#include <poll.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

// Another program, which runs no longer than this object and the thread that made it.
class ChildProgram {
public:
    explicit ChildProgram(const std::vector<std::string>& command)
    {
        std::vector<char*> arguments;
        for (const std::string& argument : command) {
            arguments.push_back(const_cast<char*>(argument.c_str()));
        }
        arguments.push_back(nullptr);
        int ends[2] = {-1, -1};
        if (pipe2(ends, O_CLOEXEC) == 0 && (process = fork()) == 0) {
            prctl(PR_SET_PDEATHSIG, SIGTERM);
            dup2(ends[1], STDOUT_FILENO);
            dup2(open("/dev/null", O_WRONLY), STDERR_FILENO);
            execvp(arguments[0], arguments.data());
            _exit(127);
        }
        close(ends[1]);
        output = ends[0];
    }
    ChildProgram(const ChildProgram&) = delete;
    ChildProgram& operator=(const ChildProgram&) = delete;
    ~ChildProgram()
    {
        End(SIGTERM);
        close(output);
    }

    // Without its end. It gives up when the program has ended, or is silent for two minutes.
    std::string ReadLine() const
    {
        std::string line;
        pollfd source{output, POLLIN, 0};
        for (char next; poll(&source, 1, 120'000) != 0 && read(output, &next, 1) == 1 && next != '\n';) {
            line += next;
        }
        return line;
    }

    bool HasEnded()
    {
        if (process > 0 && waitpid(process, nullptr, WNOHANG) == process) {
            process = -1;
        }
        return process <= 0;
    }

    // Waits for the end, after a signal unless that is 0. Whether the program succeeded.
    bool End(int signal = 0)
    {
        int status = -1;
        if (process > 0) {
            kill(process, signal);
            waitpid(process, &status, 0);
            process = -1;
        }
        return status == 0;
    }

private:
    pid_t process = -1;
    int output = -1;
};
