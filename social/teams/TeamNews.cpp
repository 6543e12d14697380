#include "social/teams/TeamNews.h"

#include "app/util/Culture.h"
#include "app/util/StringUtils.h"
#include "ui/Loc.h"
#include "ui/UIUtils.h"
#include "ui/UntrustedText.h"

namespace client {

namespace {

constexpr int maxNameLength = 40;

/// Formats a number in the reader's language. `text` may contain the thousands separators of the sender's language.
std::string ReformatNumber(const std::string& text) {
    std::string digits;
    std::ranges::copy_if(text, std::back_inserter(digits), [](unsigned char c) { return std::isdigit(c); });
    return FormatNumber(ParseNumber<int>(digits).value_or(0));
}

} // namespace

std::string FormatTeamNews(const ChatMessage& message) {
    if (!message.LocBlob) return "";
    const auto& substitutions = message.LocBlob->substitutions();
    const auto getLiteral = [&](const char* name) {
        const auto found = substitutions.find(name);
        return found == substitutions.end() ? std::string() : found->second.literal();
    };
    switch (message.MessageSubType) {
    case ChatMessageSubType::TeamsAchievementsLevelUp:
        return Loc::alize("guild_message_level_up", {{"levelNum", ReformatNumber(getLiteral("levelNum"))}});
    case ChatMessageSubType::TeamsBeatDuelsJourneyBoss:
        return Loc::alize("guild_message_duels_journey_boss_complete",
                          {{"bossName", EscapeUntrustedText(BossName(getLiteral("bossName")), maxNameLength)}});
    case ChatMessageSubType::TeamsWinStreak: {
        const auto difficulty = substitutions.find("difficulty");
        const std::string key = difficulty == substitutions.end() ? "" : difficulty->second.blob().key().key();
        const std::string_view difficultyName = Loc::FindDifficulty(key);
        return Loc::alize("guild_message_win_streak",
                          {{"wins", ReformatNumber(getLiteral("wins"))},
                           {"difficulty", Loc::Difficulty(difficultyName.empty() ? "Medium" : difficultyName)}});
    }
    default: return "";
    }
}

} // namespace client
