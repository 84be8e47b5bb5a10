#include "core/threads/YEvent.h"

#include "tests/AllocationCounter.h"
#include "tests/TextPrinting.h"

#include <gtest/gtest.h>

#include <functional>
#include <memory>
#include <optional>
#include <string>

namespace {

std::string heard;

class Listener : public YEventTarget {
public:
    explicit Listener(char name)
        : name(name)
    {
    }

    void OnClick(YOnClickParams& click)
    {
        heard += name + std::to_string(click.x++);
        if (action) {
            std::exchange(action, nullptr)();
        }
    }
    void OnAnything() { heard += name; }

    std::function<void()> action; // done once, while a handler runs

private:
    char name;
};

void OnClickOutside(Listener* listener, YOnClickParams& click)
{
    heard += "f";
    listener->OnClick(click);
}

class YEventTest : public testing::Test {
protected:
    YEventTest() { heard.clear(); }
    ~YEventTest() noexcept override { }

    static std::string Drain()
    {
        heard.clear();
        GlobalEventProcessor.ExecuteEvents();
        return heard;
    }

    YEvent<YOnClickParams> event;
    Listener a{'a'}, b{'b'}, c{'c'};
};

} // namespace

TEST_F(YEventTest, CallsMembersAndFunctionsInOrderWithOneRecord)
{
    event.Fire({&a, 1, 0});
    EXPECT_EQ(heard, "") << "nobody listens";

    event.AddHandler<&Listener::OnClick>(&a);
    event.AddHandler<&Listener::OnAnything>(&b);
    event.AddHandler<&OnClickOutside>(&c);
    event.AddHandler(YHandler<YOnClickParams>::To<&Listener::OnClick>(&a));
    event.Fire({&a, 1, 0});
    EXPECT_EQ(heard, "a1bfc2a3");

    event.Disconnect(&a);
    heard.clear();
    event.Fire({&a, 1, 0});
    EXPECT_EQ(heard, "bfc1") << "both handlers of the target are gone";
}

TEST_F(YEventTest, HandlersMayChangeTheListWhileItRuns)
{
    event.AddHandler<&Listener::OnClick>(&a);
    event.AddHandler<&Listener::OnAnything>(&b);
    event.AddHandler<&Listener::OnAnything>(&c);

    a.action = [&] { event.AddHandler<&Listener::OnAnything>(&a); };
    event.Fire({nullptr, 1, 0});
    EXPECT_EQ(heard, "a1bca") << "one that joins is called at once when fired";

    a.action = [&] { event.AddHandler<&Listener::OnAnything>(&b); };
    event.Post({nullptr, 1, 0});
    EXPECT_EQ(Drain(), "a1bca") << "but not when it was posted";

    a.action = [&] { event.Disconnect(&a); };
    heard.clear();
    event.Fire({nullptr, 1, 0});
    EXPECT_EQ(heard, "a1cb") << "the one behind a handler that leaves is skipped";
}

TEST_F(YEventTest, PostedRecordsRunInTheOrderOfThePosts)
{
    YEvent<YOnNotifyParams> other;
    EXPECT_FALSE(event.Post({nullptr, 1, 0})) << "nobody listens";

    event.AddHandler<&Listener::OnClick>(&a);
    other.AddHandler<&Listener::OnAnything>(&b);
    a.action = [&] { event.Post({nullptr, 7, 0}); };
    EXPECT_TRUE(event.Post({nullptr, 1, 0}));
    other.Post({});
    event.Post({nullptr, 2, 0});
    event.AddHandler<&Listener::OnAnything>(&c);
    EXPECT_EQ(heard, "");
    EXPECT_EQ(Drain(), "a1cba2ca7c") << "a later listener hears them, and one posted meanwhile runs too";

    event.Post({nullptr, 1, 0});
    other.Post({});
    event.CancelQueued();
    EXPECT_EQ(Drain(), "b");
}

TEST_F(YEventTest, EitherSideMayGoWhileRecordsWait)
{
    auto dying = std::make_unique<YEvent<YOnClickParams>>();
    auto listener = std::make_unique<Listener>('x');
    for (YEvent<YOnClickParams>* each : {dying.get(), &event}) {
        each->AddHandler<&Listener::OnClick>(listener.get());
        each->AddHandler<&Listener::OnClick>(&a);
        each->Post({nullptr, 1, 0});
    }
    dying.reset();
    listener.reset();
    EXPECT_EQ(Drain(), "a1");
}

TEST_F(YEventTest, AnEventPassesAnotherOnTheSameWay)
{
    YEvent<YOnClickParams> source;
    event.AddHandler<&Listener::OnClick>(&a);
    {
        YEvent<YOnClickParams> passing;
        source.PassOnTo(passing);
        passing.PassOnTo(event);
        source.AddHandler<&Listener::OnAnything>(&b);
        source.Fire({nullptr, 1, 0});
        EXPECT_EQ(heard, "a1b");

        source.Post({nullptr, 2, 0});
        EXPECT_EQ(Drain(), "ba2") << "posted again, behind the source's own handlers";
    }
    heard.clear();
    source.Fire({nullptr, 1, 0});
    EXPECT_EQ(heard, "b");
}

TEST_F(YEventTest, AnExceptionReachesTheDrainAndLosesNothingElse)
{
    event.AddHandler<&Listener::OnClick>(&a);
    a.action = [] { throw YException("Refused."); };
    event.Post({nullptr, 1, 0});
    event.Post({nullptr, 2, 0});
    EXPECT_EQ(MessageOf(Drain), "Refused.");
    EXPECT_EQ(Drain(), "a2");
}

TEST_F(YEventTest, AConditionChoosesWhatAHandlerHears)
{
    struct Column {
        int x;
        bool Accepts(const YOnClickParams& click) const { return click.x == x; }
    };
    YEvent<YOnClickParams, Column> columns;
    columns.AddHandler<&Listener::OnAnything>(&a, {1});
    columns.AddHandler<&Listener::OnAnything>(&b, {2});
    EXPECT_FALSE(columns.Post({nullptr, 3, 0}));
    EXPECT_TRUE(columns.Post({nullptr, 2, 0}));
    EXPECT_EQ(Drain(), "b");
}

TEST_F(YEventTest, ACallbackForgetsADisconnectedTarget)
{
    YCallback<YOnNotifyParams> callback;
    callback.AddHandler<&Listener::OnAnything>(&a);
    callback.AddHandler<&Listener::OnAnything>(&b);
    callback.Disconnect(&a);
    callback.Fire({});
    EXPECT_EQ(heard, "b");
}

TEST_F(YEventTest, StopsWhenAHandlerDestroysTheEvent)
{
    for (const bool isPosted : {false, true}) {
        auto doomed = std::make_unique<YEvent<YOnClickParams>>();
        doomed->AddHandler<&Listener::OnClick>(&a);
        doomed->AddHandler<&Listener::OnClick>(&b);
        doomed->Post({nullptr, 1, 0});
        a.action = [&] { doomed.reset(); };
        heard.clear();
        isPosted ? GlobalEventProcessor.ExecuteEvents() : doomed->Fire({nullptr, 1, 0});
        EXPECT_EQ(heard, "a1");
        EXPECT_EQ(Drain(), "");
    }

    // The next one takes the same memory, so a run that goes on finds handlers there.
    std::optional<YCallback<YOnClickParams>> callback(std::in_place);
    callback->AddHandler<&Listener::OnClick>(&a);
    a.action = [&] {
        callback.emplace();
        callback->AddHandler<&Listener::OnClick>(&b);
        callback->AddHandler<&Listener::OnClick>(&c);
    };
    heard.clear();
    callback->Fire({nullptr, 1, 0});
    EXPECT_EQ(heard, "a1");
}

TEST_F(YEventTest, ForgetsStaleRecordsAndKeepsTheOrderOfTheRest)
{
    YEvent<YOnClickParams> other;
    event.AddHandler<&Listener::OnClick>(&a);
    other.AddHandler<&Listener::OnClick>(&b);
    event.Post({nullptr, 1, 0});
    other.Post({nullptr, 2, 0});
    event.Post({nullptr, 3, 0});
    event.CancelQueuedIf([](const YOnClickParams& click) { return click.x == 1; });
    EXPECT_EQ(Drain(), "b2a3");
}

TEST_F(YEventTest, PostsAgainWithoutAllocating)
{
    event.AddHandler<&Listener::OnAnything>(&a);
    event.Post({});
    Drain();

    const AllocationCounter allocations;
    event.Post({});
    EXPECT_EQ(allocations.GetCount(), 0);
    EXPECT_EQ(Drain(), "a");
}
