#include "state/BonusWords.h"

#include "app/util/Unicode.h"
#include "platform/core/Dates.h"
#include "state/Tuning.h"

namespace game {

namespace {

struct WordRewards {
    std::optional<Grant> grant;
    int rewardedWords = 0;
};

/// Adds up the rewards for the first `count` bonus words. The sum is granted in the resource of the first reward.
WordRewards SumRewards(const LivePlayer& player, const WordLevelPersistentState& level, int count) {
    WordRewards rewards;
    for (int i = 0; i < count; ++i) {
        const auto* entry = GetWordGrant(Tuning(player).bonus_word_grants(), level.current_bonus_words_found(i));
        if (!entry || entry->grants().empty()) continue;
        const Grant& wordReward = entry->grants(0);
        if (!rewards.grant) {
            rewards.grant.emplace();
            rewards.grant->set_grant_type(wordReward.grant_type());
            rewards.grant->set_grant_subject_id(wordReward.grant_subject_id());
        }
        rewards.grant->set_grant_amount(rewards.grant->grant_amount() + wordReward.grant_amount());
        ++rewards.rewardedWords;
    }
    return rewards;
}

bool IsWindowOpen(const LivePlayer& player, Time now) {
    return ToUnixTime(now) - player.record.bonus_word_start_time() < Tuning(player).bonus_word_time_period();
}

} // namespace

const WordGrant* GetWordGrant(const google::protobuf::RepeatedPtrField<WordGrant>& grants, const std::string& word) {
    const int length = int(client::ToUtf16(word).size());
    const WordGrant* best = nullptr;
    for (const WordGrant& entry : grants)
        if (entry.word_length() <= length && (!best || entry.word_length() > best->word_length())) best = &entry;
    return best;
}

BonusWordGrantResult PeekBonusWordGrant(const LivePlayer& player, const WordLevelPersistentState& level, Time now) {
    BonusWordGrantResult result;
    int count = level.current_bonus_words_found_size();
    if (level.has_ever_been_completed() || count == 0) return result;
    const GlobalTuningComponent& tuning = Tuning(player);

    result.AtLevelCap = count == tuning.bonus_word_level_limit();
    result.ExceededLevelCap = count > tuning.bonus_word_level_limit();
    count = std::min(count, tuning.bonus_word_level_limit());

    const int wordsLeft =
        tuning.bonus_word_global_limit() - (IsWindowOpen(player, now) ? player.record.bonus_word_count() : 0);
    result.AtDailyCap = count == wordsLeft;
    result.ExceededDailyCap = count > wordsLeft;
    result.Grant = SumRewards(player, level, std::min(count, wordsLeft)).grant;
    return result;
}

std::optional<Grant> GetBonusWordGrant(LivePlayer& player, const WordLevelPersistentState& level, Time now) {
    Player& record = player.record;
    if (level.has_ever_been_completed() || level.current_bonus_words_found().empty()) return {};
    const GlobalTuningComponent& tuning = Tuning(player);
    if (!IsWindowOpen(player, now)) {
        record.set_bonus_word_start_time(int(ToUnixTime(now)));
        record.set_bonus_word_count(0);
    }
    const int wordsLeft = tuning.bonus_word_global_limit() - record.bonus_word_count();
    const WordRewards rewards = SumRewards(
        player, level, std::min({level.current_bonus_words_found_size(), tuning.bonus_word_level_limit(), wordsLeft}));
    record.set_bonus_word_count(record.bonus_word_count() + rewards.rewardedWords);
    return rewards.grant;
}

} // namespace game
