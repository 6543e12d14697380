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

/// A screen as a player sees it, with something in it: `./play --open LevelUpDialog` shows it, the gallery draws it and
/// the tests open it.
struct Sample {
    /// `open` shows it, usually with the task of a dialog. `prepare` changes the new player that it begins with, before
    /// any feature looks at him; he is never saved.
    template <class Open> Sample(std::string name, Open open, std::function<void(game::LivePlayer&)> prepare = {})
        : name(std::move(name)), open([open] {
              if constexpr (std::is_void_v<decltype(open())>)
                  open();
              else
                  platform::WrapErrors(open());
          }),
          prepare(std::move(prepare)) {}

    std::string name; ///< "economy/LevelUpDialog"
    std::function<void()> open;
    std::function<void(game::LivePlayer&)> prepare;
};

/// What samples answer in place of features.
struct SampleAnswers {
    std::vector<std::shared_ptr<void>> hooks;
};

/// The sample answers what is asked of another feature, until the next one is opened.
template <class Function> void AnswerInSample(Function& hook, std::type_identity_t<Function> answer) {
    auto& answers = platform::Engine::Get().Part<SampleAnswers>();
    answers.hooks.push_back(std::make_shared<game::TestHook<Function>>(hook, answer));
}

/// The page of events, scrolled to one of its cards: the name of the card's node.
platform::Task<void> ShowEventsCard(std::string card);

/// The samples of one feature, in a file of its folder whose name ends in Samples.cpp; the release program has none:
///
///     const Samples teaBreakSamples("economy/tea_break", {
///         {"TeaBreakDialog", [] { return TeaBreakDialog::Display(); }},
///     });
class Samples {
public:
    Samples(const std::string& folder, std::vector<Sample> samples);

    /// Sorted by name.
    static std::vector<const Sample*> All();
    /// The samples of that name or below that folder; all for an empty one.
    static std::vector<const Sample*> Find(std::string_view nameOrFolder);
};

} // namespace client
