#pragma once

#include "platform/core/Task.h"
#include "platform/scene/Engine.h"

namespace client {

/// Names of the transitions between screens at which a prompt may open. They are also reported to analytics.
namespace InterstitialContext {
inline constexpr const char *LobbyAuto = "lobby_auto_pop", *BackToLobby = "back_to_lobby", *LiveReload = "live_reload",
                            *LevelAuto = "level_auto", *LevelOver = "level_over", *StartTurn = "start_turn";
}

/// Whether the prize wheel or an ad may follow directly after a prompt. Only players in an experiment get such
/// additional offers.
enum class AfterPrompt {
    MoreIfRefused,
    More,
    Nothing,
    Unrecorded, // like Nothing, but a refusal does not delay the next time that the prompt opens
};

/// The prompt that the planner has chosen to open.
struct InterstitialResult {
    int EntityTemplateId = 0;
    std::string Context;
    std::string Reason;
    /// The prompt that follows this one; null if there is none.
    std::shared_ptr<const InterstitialResult> Nested = {};
};

/// A function that opens a prompt. It takes either no parameters or the planner's InterstitialResult.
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

/// A prompt that opens by itself when the player goes from one screen to another.
struct PlannedPrompt {
    /// Returns whether the prompt can open now. Called at each transition, so it must be fast. If it is not set, the
    /// prompt never opens by itself.
    std::function<bool(const std::string& context)> isAvailable = {};
    /// Opens the prompt and completes when it is closed. Returns true if the player accepted it.
    ShowPrompt show;
    /// Whether the prompt has a rate limit. The limit is the `ad_tuning` of the prompt's content record or, if
    /// `getRateLimitRecord` is set, of the record whose id that function returns.
    bool isRateLimited = true;
    std::function<int()> getRateLimitRecord = {};
    AfterPrompt after = AfterPrompt::MoreIfRefused;
};

/// All planned prompts, by their content records. InterstitialPlanner defines the order in which they are checked. Each
/// feature adds its own prompts when it registers:
///
///     PlannedPrompts::Get().Add(KnownETs::FeatureTeaBreak, {.isAvailable = [](auto&) { return IsTeaReady(); },
///                                                           .show = &TeaBreakDialog::Display});
class PlannedPrompts : public platform::Object {
public:
    explicit PlannedPrompts(platform::Engine&) {}
    static PlannedPrompts& Get() { return platform::Engine::Get().Part<PlannedPrompts>(); }

    void Add(int etid, PlannedPrompt prompt) { prompts.insert_or_assign(etid, std::move(prompt)); }
    const PlannedPrompt* Find(int etid) const {
        const auto entry = prompts.find(etid);
        return entry == prompts.end() ? nullptr : &entry->second;
    }

    /// When the planner last showed a prompt or an ad, counted from the start of the app; none if it has shown nothing
    /// yet.
    std::optional<platform::Seconds> lastShown;

private:
    std::map<int, PlannedPrompt> prompts;
};

} // namespace client
