/*
 * Runs preset exchanges against a local server that plays the web service and checks what ends up
 * in the user's library. A test queues raw HTTP replies or hands the server a handler, starts an
 * exchange on the driven desktop and waits until a window or a count shows the outcome. Replies
 * arrive in real time and are therefore polled for, while time limits are reached by moving the
 * desktop's clock. Messages are dismissed with Enter before the library's stamps, names with their
 * ExchangeIndex, are compared.
 */
#include "gui/presets/OnlinePresetExchange.h"

#include "gui/dialogs/Messages.h"
#include "gui/lists/YListBox.h"
#include "gui/presets/YPresetWindow.h"
#include "gui/window/YGUIThread.h"
#include "gui/window/YWindows.h"
#include "io/streams/YMemoryStream.h"
#include "io/xml/XMLLimits.h"
#include "online/WebService.h"
#include "tests/gui/YDesktopDriver.h"
#include "tests/io/network/TestServer.h"
#include "tests/online/ExchangeFixtures.h"

#include <chrono>

namespace {

const std::string kHead = "HTTP/1.0 200 OK\r\n\r\n";
const std::string kPublished = ToDigits(R"(<r><preset name="theirs" ExchangeIndex="1"/></r>)");

// Publishes at once whatever it is sent.
struct Service {
    std::string Handle(const std::string& request)
    {
        const size_t data = request.find("&data=");
        if (data == std::string::npos) {
            return kHead + ToDigits(ToXML(published));
        }
        YXMLItem digits, sent;
        YMemoryStream document;
        // The 6 skips "&data=" itself. Everything behind it is taken as digits, so the data has to
        // be the last field of the request.
        digits.SetText(YString::CopyFromChars(request.c_str() + data + 6));
        digits.DecompressTextToStream(document, false);
        ReadXMLCompressed(sent, document);
        for (const YXMLItem* preset : sent.GetSubItems()) {
            // Counted before the item is added, so index and position agree: with one preset
            // published, the next gets 1. It is set after Assign, so that it replaces a stamp the
            // sender may have stored.
            const int32_t index = published.GetSubItems().GetCount();
            published.AddSubItem("preset").Assign(*preset).SetIntAttribute("ExchangeIndex", index);
        }
        return kHead + "OK\n";
    }

    YXMLItem published = Parse(R"(<r><preset name="first" ExchangeIndex="0"/></r>)");
};

struct CountingWindow : YWindow {
    using YWindow::YWindow;
    void Paint(YDrawer&) override { ++paintCount; }
    int32_t paintCount = 0;
};

class OnlineExchange : public testing::Test, public ExchangeUser {
protected:
    // The body runs after the members are built, so the server's port is known and the
    // configuration can point to it.
    OnlineExchange()
    {
        Write(R"(<p><preset name="mine"/></p>)");
        files.Write("YPluginConfiguration.xml",
            R"(<Configuration OnlinePresetExchange="1" WebServiceHost="127.0.0.1:)"
                + std::to_string(server.port) + "\"/>");
    }
    ~OnlineExchange() noexcept override { }

    // The answer is given when the call returns, so IsGiven() tells that the exchange is over, not
    // that it succeeded.
    YAnswer<bool> ExchangeNow()
    {
        return desktop.Begin([&] {
            OnOnlinePresetExchangeNow(manager, &owner);
            return true;
        });
    }

    // The worker takes its own time, and on a busy machine much of it.
    bool AwaitsThat(const std::function<bool()>& holds)
    {
        const auto end = std::chrono::steady_clock::now() + std::chrono::minutes(5);
        while (!desktop.Run(holds) && std::chrono::steady_clock::now() < end) {
            std::this_thread::yield();
        }
        // Work still pending may undo the condition, so it is evaluated again once the desktop has
        // settled. After a timeout this also yields the result.
        desktop.Settle();
        return desktop.Run(holds);
    }
    bool Awaits(const YString& message)
    {
        // Waits for a message of whatever text and compares afterwards, so a wrong message fails
        // at once instead of using up the five minutes.
        const auto isMessage = [](YControl* window) {
            return window->visible && dynamic_cast<YMessageDialogWindow*>(window);
        };
        return AwaitsThat([&] { return std::ranges::any_of(YWindows::Get().windows, isMessage); })
            && desktop.IsShown(message);
    }

    Service service;
    TestServer server;
    YDesktopDriver desktop;
    YWindow& owner = desktop.Show([](YWindow&) {});
};

TEST_F(OnlineExchange, PresetsGoBothWaysOnce)
{
    // Replies in the order of their use: receive and send for the first exchange, receive for the
    // second. That one finds nothing new and has nothing left to send, hence three requests.
    server.Answer({kHead + kPublished, kHead + "OK\r\n", kHead + kPublished});
    ExchangeNow();
    ASSERT_TRUE(Awaits("1 presets have been added."));
    desktop.PressKey(YKeyCode::Enter);
    // The user's own preset is stamped 0 once sent; the received one, published under 1, is
    // stamped 2.
    EXPECT_EQ(Stamps(), "mine:0 theirs:2");

    ExchangeNow();
    ASSERT_TRUE(Awaits("There are no new presets available. Note that presets are managed by our "
                       "administrators and this is done usually once a week."));
    desktop.PressKey(YKeyCode::Enter);
    const auto& requests = server.GetRequests();
    ASSERT_EQ(requests.size(), 3u);
    EXPECT_TRUE(requests[0].starts_with("POST /yonlinepresetexchange.php "));
    EXPECT_TRUE(requests[0].ends_with("id=Test&cmd=receive"));
    EXPECT_NE(requests[1].find("id=Test&cmd=send&data=78DA"), std::string::npos);
}

TEST_F(OnlineExchange, TwoUsersGetEachOthersPresetsOnce)
{
    server.Serve([&](const std::string& request) { return service.Handle(request); });
    // Both users share one manager, so a user's library is swapped in before the exchange and read
    // back after it.
    const auto exchange = [&](std::string& library) {
        Write(library);
        const auto added = desktop.Begin([&] {
            return PerformOnlinePresetExchange(manager, GetWebServiceURL(kPresetExchangeScript), &owner);
        });
        AwaitsThat([&] { return added.IsGiven(); });
        library = Read();
        return added.Get();
    };
    std::string ann = R"(<p><preset name="Ann's" v="1"/></p>)",
                bob = R"(<p><preset name="Bob's" v="2"/></p>)";
    // Ann gets "first" and publishes hers, Bob gets those two, and Ann then gets Bob's alone: her
    // own does not come back to her as new.
    EXPECT_EQ(exchange(ann), 1);
    EXPECT_EQ(exchange(bob), 2);
    EXPECT_EQ(exchange(ann), 1);
    EXPECT_EQ(Stamps(), "Ann's:0 first:1 Bob's:3");
    YXMLItem plain;
    DecodePreset(*Parse(ann).GetSubItems()[2], plain);
    EXPECT_EQ(plain.GetAttribute("v"), "2");

    YXMLItem thinned = Parse(bob);
    YXMLItem::Delete(thinned.GetSubItems()[2]);
    bob = ToXML(thinned);
    EXPECT_EQ(exchange(bob), 0) << "what he has deleted does not come back";
    // "first" is stamped 2 here but 1 in Ann's library, so a stamp is not simply the preset's own
    // index plus one.
    EXPECT_EQ(Stamps(), "Bob's:0 first:2");
    EXPECT_EQ(exchange(ann), 0);
    server.GetRequests();
    EXPECT_EQ(ListStamps(service.published), "first:0 Ann's:1 Bob's:2");
}

TEST_F(OnlineExchange, ADrippingServiceHoldsNothingUp)
{
    server.Answer({kHead, kHead, kHead}, TestServer::After::Drip);
    auto& other = desktop.Show<CountingWindow>("other", "Other");
    const std::function<void()> endings[] = {[&] {
                                                 desktop.Click("cancel");
                                                 desktop.Click("Yes");
                                             },
        [&] {
            desktop.AdvanceClock(61000);
            EXPECT_TRUE(desktop.IsShown(kServerError));
            desktop.PressKey(YKeyCode::Enter);
        },
        [&] { YGUIThread::CallToClose(nullptr, [] {}); }};
    for (const auto& end : endings) {
        const auto ended = ExchangeNow();
        // Part of the reply must be under way, so that the ending strikes in the middle of it.
        ASSERT_TRUE(AwaitsThat([&] { return server.drops > 3; }));
        const int32_t paintCount = other.paintCount;
        desktop.Run([&] { other.Repaint(); });
        EXPECT_GT(other.paintCount, paintCount);

        end();
        desktop.Settle();
        EXPECT_TRUE(ended.IsGiven());
        EXPECT_TRUE(AwaitsThat([&] { return server.drops == 0; })) << "the worker has hung up";
        EXPECT_EQ(Stamps(), "mine");
    }
}

TEST_F(OnlineExchange, AnEndlessReplyIsLeftAtTheLimit)
{
    // The body fills the limit and the connection then stays open, so neither a hang-up by the
    // server nor the clock, which is not moved, can end this exchange.
    server.Answer({kHead + std::string(kMostXMLBytes, '2')}, TestServer::After::StaySilent);
    ExchangeNow();
    ASSERT_TRUE(Awaits(kServerError));
    desktop.PressKey(YKeyCode::Enter);
    EXPECT_EQ(Stamps(), "mine");
}

TEST_F(OnlineExchange, AReplyShorterThanAnnouncedFails)
{
    // The body falls short of the 999 bytes announced. The second reply would let the sending
    // succeed if the first were accepted.
    server.Answer({"HTTP/1.0 200 OK\r\nContent-Length: 999\r\n\r\n" + kPublished, kHead + "OK\n"});
    ExchangeNow();
    ASSERT_TRUE(Awaits(kServerError));
    desktop.PressKey(YKeyCode::Enter);
    EXPECT_EQ(Stamps(), "mine");
}

TEST_F(OnlineExchange, ASilentServiceIsLeftByCancelOrAfterAMinute)
{
    server.Answer({kHead, kHead}, TestServer::After::StaySilent);
    const auto cancelled = ExchangeNow();
    desktop.Click("cancel");
    desktop.Click("Yes");
    EXPECT_TRUE(cancelled.IsGiven()) << "and without a message";

    ExchangeNow();
    // 50 seconds are within the limit, 61 in all are past it. The time starts anew with this
    // exchange.
    desktop.AdvanceClock(50000);
    EXPECT_FALSE(desktop.IsShown(kServerError));
    desktop.AdvanceClock(11000);
    ASSERT_TRUE(desktop.IsShown(kServerError));
    desktop.PressKey(YKeyCode::Enter);
    EXPECT_EQ(Stamps(), "mine");
}

TEST_F(OnlineExchange, TheWaitEndsWithTheOwner)
{
    server.Answer({kHead}, TestServer::After::StaySilent);
    const auto ended = ExchangeNow();
    // The reference dangles from here on, so nothing below may use the owner.
    desktop.Run([&] { delete &owner; });
    EXPECT_TRUE(ended.IsGiven());
}

TEST_F(OnlineExchange, WithoutAHostItFailsAtOnceAndStoresNothing)
{
    files.Write("YPluginConfiguration.xml", "<Configuration/>");
    const std::string before = Read();
    ExchangeNow();
    ASSERT_TRUE(desktop.IsShown("No web service is set. To use one, name its host as \"WebServiceHost\" in "
                                "YPluginConfiguration.xml."));
    desktop.PressKey(YKeyCode::Enter);
    EXPECT_EQ(Read(), before);
}

TEST_F(OnlineExchange, ThePresetWindowRunsADueOneAndListsWhatCame)
{
    server.Answer({kHead + kPublished, kHead + "OK\n"});
    manager.exchangeURL = GetWebServiceURL(kPresetExchangeScript);
    auto& window = desktop.Make<YPresetWindow>(manager, &owner);
    auto& list = desktop.Find<YListBox>("listbox", &window);
    desktop.Run([&] { window.Open(owner); });
    EXPECT_TRUE(AwaitsThat([&] { return list.GetItems().GetCount() == 2; }));
    EXPECT_EQ(Stamps(), "mine:0 theirs:2");
}

TEST_F(OnlineExchange, ThePresetWindowOfANewInstallationAsksNobody)
{
    server.Answer({kHead + kPublished});
    manager.exchangeURL = GetWebServiceURL(kPresetExchangeScript);
    // The URL was made while the host was still configured, so the missing file is what keeps the
    // window from asking.
    std::filesystem::remove(files.GetPath("YPluginConfiguration.xml"));
    auto& window = desktop.Make<YPresetWindow>(manager, &owner);
    desktop.Run([&] { window.Open(owner); });
    EXPECT_EQ(&desktop.GetTopWindow(), &window);
    EXPECT_TRUE(server.GetRequests().empty());
}

} // namespace
