#include "state/Commands.h"

#include "content/TestTemplates.h"

#include <gtest/gtest.h>

namespace game {

namespace {
struct Listener : platform::Object {
    std::string received;
    client::EventBus<ModelEvent>* bus = nullptr;

    void OnChanged(const ResourceChangedModelEvent& event) { received += "changed "; }
    void OnCoins(const ResourceChangedModelEvent& event) { received += "coins "; }
    void OnAny(const ModelEvent& event) { received += CaseName(event) + " "; }
    void OnLast(const SetFlagModelEvent& event) {
        received += "last ";
        bus->Off(*this, &Listener::OnLast);
    }
    void Destroy() { MarkDestroyed(); }
};

ModelEvent Changed(std::string subject) {
    auto event = Wrap<ModelEvent>(ResourceChangedModelEvent());
    event.set_subject(std::move(subject));
    return event;
}
} // namespace

TEST(EventBusTest, DeliversByPayloadAndSubjectUntilTheListenerGoes) {
    client::EventBus<ModelEvent> bus;
    const auto listener = std::make_shared<Listener>();
    listener->bus = &bus;
    bus.On(*listener, &Listener::OnCoins, "29179");
    bus.On(*listener, &Listener::OnChanged);
    bus.OnAny(*listener, &Listener::OnAny);
    bus.On(*listener, &Listener::OnLast);

    bus.Deliver(Changed("29179"));
    bus.Deliver(Changed("71609"));
    bus.Deliver(Wrap<ModelEvent>(SetFlagModelEvent()));
    bus.Deliver(Wrap<ModelEvent>(SetFlagModelEvent()));
    EXPECT_EQ(listener->received, "ResourceChanged changed coins ResourceChanged changed SetFlag last SetFlag ");

    listener->received.clear();
    listener->Destroy();
    bus.Deliver(Changed("29179"));
    EXPECT_EQ(listener->received, "");
}

TEST(CommandTableTest, FindsTheRuleByThePayloadsType) {
    CommandTable table;
    const auto& kind = CaseOf<PlayerCommand, DummyCommand>();
    const auto rule = [](const PlayerCommand&, CommandScope& scope) {
        scope.player.record.set_save_version(7);
        return OkResult();
    };
    table.Add(kind, rule, SavePolicy::Urgent);
    EXPECT_THROW(table.Add(kind, rule), std::logic_error);

    LivePlayer player(std::make_shared<client::TestTemplates>());
    const auto command = Command(DummyCommand());
    CommandScope scope{player, command, {}};
    EXPECT_TRUE(table.Execute(command, scope).successful());
    EXPECT_EQ(player.record.save_version(), 7);
    EXPECT_EQ(table.SavePolicyOf(command), SavePolicy::Urgent);
    EXPECT_THROW(table.Execute(PlayerCommand(), scope), std::logic_error);
    EXPECT_EQ(CaseName(command), "Dummy");
    EXPECT_EQ(CaseName(Command(ClaimW2ECrownRewardCommand())), "ClaimW2ECrownReward") << "the name that tutorials use";
}

TEST(GrantContextTest, NamesItsReason) {
    EXPECT_EQ(GrantContext(GrantContextType::daily_gift).GetStatString(), "daily_gift");
    EXPECT_EQ(GrantContext(GrantContextType(150)).GetStatString(), "150");
}

} // namespace game
