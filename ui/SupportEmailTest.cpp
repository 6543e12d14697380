#include "ui/SupportEmail.h"

#include "app/GameConstants.h"
#include "app/GameState.h"
#include "app/logging/LogSources.h"
#include "game/GameTest.h"
#include "state/LivePlayer.h"

namespace client {

class SupportEmailTest : public GameTest {
protected:
    platform::MailMessage PrepareMail(std::string subject = {}) {
        const auto mail = SupportEmail::PrepareMailMessage(std::move(subject));
        for (int frames = 0; frames < 10 && !mail.IsReady(); ++frames) engine->Step();
        return mail.Result();
    }
};

TEST_F(SupportEmailTest, DescribesPlayerAndEscapesText) {
    Start();
    auto& player = GameState::Player->record;
    LogSources::Get().screenName = [] { return "<b>Ann & Bob"; };
    const auto mail = PrepareMail();
    EXPECT_TRUE(mail.body.contains(fmt::format("Player Id: {}<br/>", player.id()))) << mail.body;
    EXPECT_TRUE(mail.body.contains("Screen Name: &lt;b&gt;Ann &amp; Bob<br/>")) << mail.body;
    EXPECT_EQ(mail.recipient, GameConstants::SupportEmail);
    EXPECT_EQ(PrepareMail("Lost coins").subject, "Lost coins");

    const struct {
        int cents, ads;
        const char *country, *code;
    } cases[] = {{0, 20, "DE", "1.1.H)"}, {5, 200, "NZ", "1.1.PL)"}, {0, 101, nullptr, "1.1.A)"}};
    for (const auto& c : cases) {
        player.set_lifetime_spend_cents(c.cents);
        player.mutable_player_history()->set_forced_interstitials_seen(c.ads);
        GameState::GeoIp.reset();
        if (c.country) GameState::GeoIp.emplace().set_country_iso(c.country);
        EXPECT_TRUE(PrepareMail().subject.ends_with(c.code)) << PrepareMail().subject;
    }
}

} // namespace client
