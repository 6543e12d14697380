#pragma once

#include "platform/core/Task.h"
#include "platform/scene/Engine.h"
#include "state/TestHook.h"

#include <functional>
#include <string>
#include <vector>

namespace game {
class LivePlayer;
}

namespace client {

/// A screen with sample content. `./play --open LevelUpDialog` shows it, the gallery makes a picture of it, and the
/// tests open it.
struct Sample {
    /// `prepare` changes the sample's new player before any feature reads the player's record.
    template <class Open> Sample(std::string name, Open open, std::function<void(game::LivePlayer&)> prepare = {})
        : name(std::move(name)), open([open] {
              if constexpr (std::is_void_v<decltype(open())>)
                  open();
              else
                  platform::WrapErrors(open());
          }),
          prepare(std::move(prepare)) {}

    std::string name; ///< folder and name, such as "economy/LevelUpDialog"
    std::function<void()> open;
    std::function<void(game::LivePlayer&)> prepare;
};

/// Global variables that the open sample has changed. The destructor restores them.
struct SampleHookOverrides {
    std::vector<std::shared_ptr<void>> hooks;
};

/// Changes a global variable, such as a function of another feature, until the next sample is opened.
template <class Function> void OverrideHookInSample(Function& hook, std::type_identity_t<Function> replacement) {
    auto& overrides = platform::Engine::Get().Part<SampleHookOverrides>();
    overrides.hooks.push_back(std::make_shared<game::TestHook<Function>>(hook, replacement));
}

/// Shows the events page, scrolled to a card. `card` is the name of the card's node.
platform::Task<void> ShowEventsCard(std::string card);

/// The samples of one feature. They are defined in the feature's folder, in a file whose name ends in Samples.cpp.
/// Release builds do not contain these files. Example:
///
///     const Samples teaBreakSamples("economy/tea_break", {
///         {"TeaBreakDialog", [] { return TeaBreakDialog::Display(); }},
///     });
class Samples {
public:
    Samples(const std::string& folder, std::vector<Sample> samples);

    /// Returns the samples sorted by name.
    static std::vector<const Sample*> All();
    /// Returns the samples with this name, or all samples in this folder. Returns all samples for an empty text.
    static std::vector<const Sample*> Find(std::string_view nameOrFolder);
};

} // namespace client
