#pragma once

#include "platform/core/Task.h"
#include "platform/scene/Engine.h"

namespace client {

/// Between which screens something may pop up. The names go to analytics.
namespace InterstitialContext {
inline constexpr const char *LobbyAuto = "lobby_auto_pop", *BackToLobby = "back_to_lobby", *LiveReload = "live_reload",
                            *LevelAuto = "level_auto", *LevelOver = "level_over", *StartTurn = "start_turn";
}

/// What may follow once the player is done with it, in the same breath: an ad or a wheel, under an experiment.
enum class AfterPrompt {
    MoreIfRefused,
    More,
    Nothing,
    Unrecorded, // nothing either; and a refusal does not make the next one wait longer
};

/// What the planner has decided to show.
struct InterstitialResult {
    int EntityTemplateId = 0;
    std::string Context;
    std::string Reason;
    /// What belongs to it: shown afterwards, or by the prompt that stands before it.
    std::shared_ptr<const InterstitialResult> Nested = {};
};

/// Shows a prompt: `&TeaBreakDialog::Display`, or a function that takes what was planned.
class ShowPrompt {
public:
    template <class Show>
        requires(!std::same_as<Show, ShowPrompt>)
    ShowPrompt(Show show) {
        if constexpr (std::invocable<Show>)
            call = [show](const InterstitialResult&) -> platform::Task<bool> { return show(); };
        else
            call = std::move(show);
    }
    platform::Task<bool> operator()(const InterstitialResult& planned) const { return call(planned); }

private:
    std::function<platform::Task<bool>(const InterstitialResult&)> call;
};

/// Something that pops up unasked when the player goes from one screen to another.
struct PlannedPrompt {
    /// Whether there is something for him to see now. Asked at each transition, so it computes little. Without it the
    /// prompt never comes by itself, only with another.
    std::function<bool(const std::string& context)> isWanted = {};
    /// Ends when it is closed; true when he did what he was asked to.
    ShowPrompt show;
    /// Whether the record's `ad_tuning` lets it wait; that of another record where one is named.
    bool isPaced = true;
    std::function<int()> pacedBy = {};
    AfterPrompt after = AfterPrompt::MoreIfRefused;
};

/// All of them, by their content records. A feature adds its own when it registers; InterstitialPlanner knows the order
/// in which they are asked:
///
///     PlannedPrompts::Get().Add(KnownETs::FeatureTeaBreak,
///                               {.isWanted = [](auto&) { return IsTeaReady(); }, .show = &TeaBreakDialog::Display});
class PlannedPrompts : public platform::Object {
public:
    explicit PlannedPrompts(platform::Engine&) {}
    static PlannedPrompts& Get() { return platform::Engine::Get().Part<PlannedPrompts>(); }

    void Add(int etid, PlannedPrompt prompt) { prompts.insert_or_assign(etid, std::move(prompt)); }
    const PlannedPrompt* Find(int etid) const {
        const auto found = prompts.find(etid);
        return found == prompts.end() ? nullptr : &found->second;
    }

    /// When one was shown last, since the app started.
    std::optional<platform::Seconds> lastShown;

private:
    std::map<int, PlannedPrompt> prompts;
};

} // namespace client
