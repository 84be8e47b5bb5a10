#pragma once

#include "tests/ChildProgram.h"
#include "tests/EnvironmentVariable.h"

#include "windows/user/x11/X11Connection.h"

#include <stdexcept>

// An X server of the test's own, 1280 x 800 with an American keyboard, that DISPLAY names while it exists.
class VirtualDisplay {
public:
    enum class Manager { None, Openbox };

    explicit VirtualDisplay(Manager kind = Manager::None, int depth = 24)
        : server({"Xvfb", "-displayfd", "1", "-screen", "0", "1280x800x" + std::to_string(depth), "-nolisten",
            "tcp", "-noreset"})
    {
        if (connection.IsLost()) {
            throw std::runtime_error("Xvfb did not start");
        }
        if (kind == Manager::Openbox) {
            manager.emplace(
                std::vector<std::string>{"env", "HOME=/nonexistent", "XDG_CONFIG_HOME=/nonexistent",
                    "XDG_CACHE_HOME=/dev/null", "XDG_DATA_HOME=/dev/null", "openbox", "--sm-disable"});
            Synchronize();
        }
    }
    ~VirtualDisplay()
    {
        if (manager) {
            manager->End(SIGKILL);
        }
    }

    X11Connection& GetConnection() { return connection; } // of another program

    // Returns when the server and the window manager have dealt with all that they were told so far.
    void Synchronize()
    {
        connection.Synchronize();
        if (!manager) {
            return;
        }
        const xcb_window_t probe = connection.CreateUnseenWindow();
        while (!connection.GetProperty(probe, connection.GetAtom("_NET_FRAME_EXTENTS")).type) {
            if (manager->HasEnded()) {
                throw std::runtime_error("openbox does not run");
            }
            connection.Send(connection.GetRoot(),
                connection.MakeMessage(probe, "_NET_REQUEST_FRAME_EXTENTS", {}),
                XCB_EVENT_MASK_SUBSTRUCTURE_REDIRECT);
            if (X11Event event = connection.AwaitNewEvent(X11Clock::now() + std::chrono::milliseconds(50))) {
                connection.Defer(std::move(event));
            }
        }
        xcb_destroy_window(connection, probe);
    }

    // Acts as the user, as in {"mousemove", "10", "20", "click", "1"}.
    static void RunXdotool(std::vector<std::string> arguments)
    {
        arguments.insert(arguments.begin(), "xdotool");
        if (!ChildProgram(arguments).End()) {
            throw std::runtime_error("xdotool failed");
        }
    }

    // Its number is free then, and may soon be that of another test's server: DISPLAY names none.
    void EndServer()
    {
        noDisplay.emplace("DISPLAY", "/nowhere:0");
        server.End(SIGTERM);
    }

private:
    ChildProgram server;
    EnvironmentVariable display{"DISPLAY", ":" + server.ReadLine()};
    std::optional<EnvironmentVariable> noDisplay;
    X11Connection connection;
    std::optional<ChildProgram> manager;
};
