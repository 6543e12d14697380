#pragma once

#include "platform/core/Colour.h"
#include "platform/core/Task.h"
#include "ui/Reminders.h"

namespace client {

struct Features;
struct MatchResult;
void RegisterThemedDaily(Features& features);

/// Runs one match a day against a bot, on a board with the day's theme.
class ThemedDailyPuzzleManager : public platform::Object {
public:
    struct ThemeInfo {
        game::LocalizationKey ThemeName;
        game::AssetRef ThemeIcon;
        platform::Colour ThemeColor, ThemeColorTile;
    };

    /// Call this once at start-up. Registers the function that grants the rewards of themed matches. If a match ended
    /// just before the game was closed, grants its reward now.
    void Init();
    bool IsFeatureUnlocked() const;
    /// Whether the player can start today's match. Each day's match becomes available at a fixed hour.
    bool IsNewMatchAvailable() const;
    /// Whether the player can resume a match: today's, or an older one in which the player has begun a turn.
    bool HasUnfinishedMatch() const;
    /// Returns a theme's name, icon and colours; nullopt if the feature is locked or the theme is unknown.
    std::optional<ThemeInfo> GetThemeInfo(const std::string& themeName) const;
    /// Returns the theme of the match that Play opens: that of the unfinished match, or else today's theme.
    std::optional<ThemeInfo> GetNextThemeMatchInfo() const;

    /// Resumes the unfinished match, or begins today's.
    platform::DetachedTask<void> Play();
    void ScheduleNotifications(const ScheduleReminder& schedule) const;

private:
    /// Starts today's match. Returns its id, or an empty string if the match could not be started.
    platform::Task<std::string> BeginDailyThemedMatch();
    /// Marks the match as settled, and grants the rewards if the player has won. Returns the granted rewards.
    static platform::DetachedTask<std::vector<game::Grant>> SettleMatch(bool didWin);
    static platform::DetachedTask<MatchResult> SettleResult(MatchResult result);
    platform::DetachedTask<void> SettleLastMatch();
    bool isStarting = false;
};

} // namespace client
