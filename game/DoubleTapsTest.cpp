// A double tap must not cost the player more than a single tap.
#include "app/util/Trial.h"
#include "game/ClickableButtons.h"
#include "game/GameTest.h"
#include "platform/devices/DeviceBridge.h"
#include "platform/devices/ProductStore.h"
#include "platform/input/Input.h"
#include "ui/Sample.h"

namespace client {
namespace {

using platform::Input, platform::Seconds, platform::Vec2;

/// What a tap has cost the player. Maps the name of each resource to the amount spent. Also counts purchases and
/// rewarded videos, by the name of the device call.
using Costs = std::map<std::string, int>;

class HastyPlayer : public GameTest {
public:
    HastyPlayer() {
        Start();
        // Cancel every purchase, because a product that the player owns would not be offered again.
        platform::Devices::Get().bridge.Script("ProductStore.Buy",
                                               {.error = platform::DeviceError{platform::ProductStore::cancelled, ""}});
    }

    /// Checks that a double tap on any button of the sample costs the player as much as a single tap. Returns the
    /// number of buttons.
    int TestButtons(const Sample& sample) {
        Open(sample);
        const auto buttons = FindButtons();
        for (const auto& button : buttons) {
            SCOPED_TRACE(fmt::format("{} in {}", button, sample.name));
            for (const auto& [name, touch] : {std::pair("twice", &HastyPlayer::TapTwice<9>),
                                              std::pair("twice and slowly", &HastyPlayer::TapTwice<25>),
                                              std::pair("with two fingers", &HastyPlayer::TapWithTwoFingers)}) {
                const Costs costsOfTouch = MeasureCosts(sample, button, touch);
                if (costsOfTouch.empty()) continue;
                const Costs costsOfOneTap = MeasureCosts(sample, button, &HastyPlayer::TapOnce);
                EXPECT_EQ(costsOfTouch, costsOfOneTap) << "tapped " << name;
                costlyButtons += touch == &HastyPlayer::TapTwice<9> && !costsOfOneTap.empty();
            }
        }
        return int(buttons.size());
    }
    int costlyButtons = 0; // number of buttons found that cost something

private:
    void TestBody() override {}

    void TryRunUntilIdle() { engine->RunUntilIdle(Seconds(4)); }
    void Open(const Sample& sample) {
        OpenSample(*engine, sample);
        TryRunUntilIdle();
        for (const auto* record : GameState::Player->Templates().GetEntityTemplatesByTag(game::ResourceWithIV))
            if (record->components().has_resource())
                game::GrantResource(*GameState::Player, record->entity_template_id(), 1000, GameTime::Now(),
                                    game::GrantContextType::Admin);
        do engine->Step();
        while (Input::Get().IsIgnoringTaps());
    }

    /// Returns the node paths of the buttons. Buttons with the same path, such as those of list rows, are returned at
    /// most twice.
    static std::vector<std::string> FindButtons() {
        std::vector<std::string> found;
        for (const auto& [button, middle] : FindClickableButtons())
            if (std::ranges::count(found, button->node->Path()) < 2) found.push_back(button->node->Path());
        return found;
    }
    static std::optional<Vec2> FindButton(const std::string& path) {
        for (const auto& [button, middle] : FindClickableButtons())
            if (button->node->Path() == path) return middle;
        return {};
    }

    Costs MeasureCosts(const Sample& sample, const std::string& button, void (HastyPlayer::*touch)(Vec2)) {
        Open(sample);
        const auto position = FindButton(button);
        if (!position) return {}; // the button does not appear each time that the sample is opened
        Costs spent;
        GameState::Player->events.On<game::ResourceChangedModelEvent>(*ServiceLocator::UI, [&](const auto& event) {
            if (event.amount_changed() < 0) spent[event.resource_changed()] -= event.amount_changed();
        });
        const auto& bridge = platform::Devices::Get().bridge;
        const auto begin = platform::MainLoop::Get().RealTime();
        (this->*touch)(*position);
        TryRunUntilIdle();
        for (const auto& call : bridge.Calls()) {
            const bool isVideo = call.operation == "AdNetwork.Show" && call.arguments.at("format") == "Rewarded";
            if (call.time >= begin && (isVideo || call.operation == "ProductStore.Buy")) ++spent[call.operation];
        }
        GameState::Player->events.OffAll(*ServiceLocator::UI);
        return spent;
    }

    void TapOnce(Vec2 position) {
        Input::Get().Press(0, position);
        engine->Step();
        Input::Get().Release(0);
        engine->Step();
    }
    template <int frames> void TapTwice(Vec2 position) {
        TapOnce(position);
        for (int frame = 0; frame < frames; ++frame) engine->Step();
        TapOnce(position);
    }
    void TapWithTwoFingers(Vec2 position) {
        for (const int finger : {0, 1}) Input::Get().Press(finger, position);
        engine->Step();
        for (const int finger : {0, 1}) Input::Get().Release(finger);
        engine->Step();
    }
};

const Trial doubleTaps("double_taps", 3, 10'000, [](int seed, int rounds) {
    HastyPlayer player;
    int buttons = 0;
    auto samples = Samples::All();
    std::erase_if(samples, [](const Sample* sample) { return sample->name.starts_with("devtools/"); });
    std::ranges::shuffle(samples, std::mt19937(unsigned(seed)));
    samples.resize(std::min(samples.size(), size_t(rounds)));
    for (const Sample* sample : samples) buttons += player.TestButtons(*sample);
    return fmt::format("{} samples, {} buttons, {} of them cost something", samples.size(), buttons,
                       player.costlyButtons);
});

} // namespace
} // namespace client
