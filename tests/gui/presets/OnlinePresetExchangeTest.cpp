#include "gui/presets/OnlinePresetExchange.h"

#include "gui/dialogs/Messages.h"
#include "gui/lists/YListBox.h"
#include "gui/presets/YPresetWindow.h"
#include "gui/window/YWindows.h"
#include "online/WebService.h"
#include "tests/gui/YDesktopDriver.h"
#include "tests/io/network/TestServer.h"
#include "tests/online/ExchangeFixtures.h"

#include <chrono>

namespace {

const std::string kHead = "HTTP/1.0 200 OK\r\n\r\n";
const std::string kPublished = ToDigits(R"(<r><preset name="theirs" ExchangeIndex="1"/></r>)");

class OnlineExchange : public testing::Test, public ExchangeUser {
protected:
    OnlineExchange()
    {
        Write(R"(<p><preset name="mine"/></p>)");
        files.Write("YPluginConfiguration.xml",
            R"(<Configuration OnlinePresetExchange="1" WebServiceHost="127.0.0.1:)"
                + std::to_string(server.port) + "\"/>");
    }
    ~OnlineExchange() noexcept override { }

    YAnswer<bool> ExchangeNow()
    {
        return desktop.Begin([&] {
            OnOnlinePresetExchangeNow(manager, &owner);
            return true;
        });
    }

    // The worker takes its own time.
    bool AwaitsThat(const std::function<bool()>& holds)
    {
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(20);
        while (!desktop.Run(holds) && std::chrono::steady_clock::now() < end) {
            std::this_thread::yield();
        }
        desktop.Settle();
        return desktop.Run(holds);
    }
    bool Awaits(const YString& message)
    {
        const auto isMessage = [](YControl* window) {
            return window->visible && dynamic_cast<YMessageDialogWindow*>(window);
        };
        return AwaitsThat([&] { return std::ranges::any_of(YWindows::Get().windows, isMessage); })
            && desktop.IsShown(message);
    }

    TestServer server;
    YDesktopDriver desktop;
    YWindow& owner = desktop.Show([](YWindow&) {});
};

TEST_F(OnlineExchange, PresetsGoBothWaysOnce)
{
    server.Answer({kHead + kPublished, kHead + "OK\r\n", kHead + kPublished});
    ExchangeNow();
    ASSERT_TRUE(Awaits("1 presets have been added."));
    desktop.PressKey(YKeyCode::Enter);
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

TEST_F(OnlineExchange, AReplyShorterThanAnnouncedFails)
{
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
    desktop.Run([&] { delete &owner; });
    EXPECT_TRUE(ended.IsGiven());
}

TEST_F(OnlineExchange, WithoutAHostItFailsAtOnceAndStoresNothing)
{
    files.Write("YPluginConfiguration.xml", "<Configuration/>");
    const std::string before = Read();
    ExchangeNow();
    ASSERT_TRUE(desktop.IsShown(kServerError));
    desktop.PressKey(YKeyCode::Enter);
    EXPECT_EQ(Read(), before);
}

TEST_F(OnlineExchange, ThePresetWindowRunsADueOneAndListsWhatCame)
{
    server.Answer({kHead + kPublished, kHead + "OK\n"});
    manager.exchangeURL = GetWebServiceURL(kPresetExchangeScript);
    auto& window = desktop.Make<YPresetWindow>(manager, &owner);
    auto& list = desktop.Find<YListBox>("listbox", &window);
    desktop.Run([&] { window.Show(&owner); });
    EXPECT_TRUE(AwaitsThat([&] { return list.GetItems().GetCount() == 2; }));
    EXPECT_EQ(Stamps(), "mine:0 theirs:2");
}

} // namespace
