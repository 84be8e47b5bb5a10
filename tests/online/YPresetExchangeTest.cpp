/*
 * Checks the exchange of presets between a user's library and the server without a network, by
 * handing replies to YPresetExchange directly. An exchange takes two replies: the first is the
 * published list in hexadecimal digits, after which GetNextForm holds the user's own presets to
 * send, and the second confirms them. New presets and stamps reach the file only after the
 * confirmation. The last test covers when an exchange is due at all.
 */
#include "online/YPresetExchange.h"

#include "core/YDateTime.h"
#include "online/WebService.h"
#include "tests/online/ExchangeFixtures.h"

namespace {

YWebReply Reply(const std::string& body) { return {body, {}}; }

class PresetExchange : public testing::Test, public ExchangeUser {
protected:
    ~PresetExchange() noexcept override { }
};

TEST_F(PresetExchange, TakesNewPresetsAndOffersOwnOnesOnceWithoutTheirPaths)
{
    // The library has seen index 4 and holds three presets without a stamp.
    Write(R"(<p ExchangeIndex="4"><preset name="mine"><g SampleFilePath="/home/ann/a.wav" v="7"/></preset>
        <preset name="My PRESET"/><preset name="damaged" compressed="1">00</preset></p>)");
    // Of these, only "new" with index 5 is added. Indexes 3 and 4 are not above the library's own
    // 4, and "none" has no index.
    const YWebReply published =
        Reply(ToDigits(R"(<r><preset name="old" ExchangeIndex="3"/><preset name="none"/>
        <preset name="MINE" ExchangeIndex="4"/><Directory Name="D"><preset name="new" ExchangeIndex="5"/></Directory></r>)"));
    YPresetExchange exchange(manager);
    exchange.HandleReply(published);

    ASSERT_TRUE(exchange.GetNextForm());
    YXMLItem data, sent, plain;
    // The third field holds a compressed document, which is unpacked here in two steps before the
    // preset in it is decoded.
    data.SetText(exchange.GetNextForm()->fields.at(2).value);
    YMemoryStream document;
    data.DecompressTextToStream(document, false);
    ASSERT_TRUE(ReadXMLCompressed(sent, document));
    // "My PRESET" and the damaged one are left out, and so is the preset just received, whose
    // folder is sent empty.
    ASSERT_EQ(ListStamps(sent), "mine D()");
    DecodePreset(*sent.GetSubItems()[0], plain);
    // The path on the user's disk is emptied while the other attributes stay.
    EXPECT_EQ(plain.GetRequiredSubItem("g").GetAttribute("SampleFilePath"), "");
    EXPECT_EQ(plain.GetRequiredSubItem("g").GetAttribute("v"), "7");

    // Added between the two replies, so it was not in the form. It must survive the storing and
    // stay without a stamp.
    manager.GetLibrary().AddPreset(Parse(R"(<preset name="meanwhile"/>)"));
    // Blanks around the word and its case don't matter.
    exchange.HandleReply(Reply(" ok\r"));
    EXPECT_EQ(exchange.GetAddedCount(), 1);
    // The user's own three are stamped 0, even the two that were not sent. The received preset and
    // the library both end at 6, one above the 5 published.
    EXPECT_EQ(Stamps(), "mine:0 My PRESET:0 damaged:0 meanwhile D(new:6)");
    EXPECT_EQ(Parse(Read()).GetAttribute("ExchangeIndex"), "6");
}

TEST_F(PresetExchange, ABadReplyStoresTheDateAlone)
{
    const std::string good = R"(<r><preset name="new" ExchangeIndex="1"/>)";
    // In order: no reply, an empty one, text that isn't digits, a list without content, a list
    // that isn't closed, and an index with no room above it in 32 bits. The last list also has a
    // good preset, which must not be taken either.
    for (const YWebReply& reply :
        {YWebReply(), Reply(""), Reply("<html>"), Reply(ToDigits("<r/>")), Reply(ToDigits(good)),
            Reply(ToDigits(good + R"(<preset name="b" ExchangeIndex="2147483647"/></r>)"))}) {
        Write(R"(<p><preset name="mine"/></p>)");
        EXPECT_EQ(MessageOf([&] { YPresetExchange(manager).HandleReply(reply); }), kServerError);
        EXPECT_EQ(Stamps(), "mine");
        // The date is stored although the exchange failed; it is what IsPresetExchangeDue looks
        // at.
        EXPECT_TRUE(Parse(Read()).HasAttribute("LastOnlineExchange"));
        EXPECT_FALSE(Parse(Read()).HasAttribute("ExchangeIndex"));
    }
}

TEST_F(PresetExchange, OtherFailuresStoreNothing)
{
    const std::string library = R"(<p><preset name="mine"/></p>)";
    Write(library);
    YPresetExchange nameless(manager), namelessFolder(manager), refused(manager);
    // A preset without a name raises no error, but the exchange ends there with nothing to send.
    nameless.HandleReply(Reply(ToDigits("<r><preset/></r>")));
    EXPECT_FALSE(nameless.GetNextForm());
    EXPECT_THROW(
        namelessFolder.HandleReply(Reply(ToDigits(R"(<r><Directory Name="A"><Directory/></Directory></r>)"))),
        YException);
    refused.HandleReply(Reply(ToDigits(R"(<r><preset name="new" ExchangeIndex="1"/></r>)")));
    // The list was accepted, yet its new preset must not reach the file once the server refuses
    // the offer.
    EXPECT_EQ(MessageOf([&] { refused.HandleReply(Reply("NO")); }), kServerError);
    EXPECT_EQ(Read(), library);

    Write(R"(<p><preset name="mine"/>)");
    // A library that can't be parsed stops the exchange before it begins.
    EXPECT_THROW(YPresetExchange{manager}, YException);
}

TEST_F(PresetExchange, IsDueOnlyWithAHostConsentAndAnOldDate)
{
    manager.exchangeURL = "http://service/script";
    // Writes the settings anew on each call, so what is read from the configuration afterwards
    // comes from the latest call.
    const auto isDue = [&](const std::string& settings, const std::string& date) {
        files.Write("YPluginConfiguration.xml", "<Configuration " + settings + "/>");
        return IsPresetExchangeDue(manager, Parse("<p LastOnlineExchange=\"" + date + "\"/>"));
    };
    const std::string on = R"(OnlinePresetExchange="1" WebServiceHost="service:81")";
    EXPECT_TRUE(isDue(on, "2001-01-01 00:00:00"));
    // A date that can't be read counts as long ago; otherwise a damaged one would block the
    // exchange for good.
    EXPECT_TRUE(isDue(on, "unreadable"));
    EXPECT_EQ(GetWebServiceURL("a.php"), "http://service:81/a.php");
    EXPECT_FALSE(isDue(on, ToStd(YDateTime::NowLocal().ToString())));
    const YDateTime longAgo = YDateTime::FromString("2001-01-01 00:00:00");
    const int32_t days = YDateTime::NowLocal().date.ToDays() - longAgo.date.ToDays();
    // With an interval two days shorter than the time passed the exchange is due, with one two
    // days longer it isn't. Two days leave room for the time of day and for midnight passing
    // during the test.
    for (const int32_t margin : {-2, 2}) {
        manager.exchangeIntervalDays = days + margin;
        EXPECT_EQ(isDue(on, ToStd(longAgo.ToString())), margin < 0);
    }
    // Missing here are, in turn, the consent, the host, and a host given without a scheme.
    EXPECT_FALSE(isDue(R"(WebServiceHost="service")", ""));
    EXPECT_FALSE(isDue(R"(OnlinePresetExchange="1")", ""));
    EXPECT_FALSE(isDue(R"(OnlinePresetExchange="1" WebServiceHost="https://service")", ""));
}

} // namespace
