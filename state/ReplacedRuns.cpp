#include "state/ReplacedRuns.h"

namespace game {

namespace {

constexpr int maxPerFeature = 2;

auto IsRun(std::string_view feature, std::int64_t run) {
    return [=](const ReplacedRun& backup) { return backup.feature() == feature && backup.run() == run; };
}

auto IsFutureRun(std::string_view feature, Time now) {
    return [=](const ReplacedRun& backup) { return backup.feature() == feature && ToTime(backup.replaced_on()) > now; };
}

void DeleteRuns(Player& player, const std::function<bool(const ReplacedRun&)>& predicate) {
    auto& backups = *player.mutable_replaced_runs();
    backups.erase(std::remove_if(backups.begin(), backups.end(), predicate), backups.end());
}

} // namespace

void BackUpRun(Player& player, std::string_view feature, std::int64_t run, const google::protobuf::Message& state,
               Time now) {
    DeleteRuns(player, IsRun(feature, run));
    auto& backups = *player.mutable_replaced_runs();
    const auto isOfFeature = [feature](const ReplacedRun& backup) { return backup.feature() == feature; };
    if (std::ranges::count_if(backups, isOfFeature) >= maxPerFeature)
        backups.erase(std::ranges::find_if(backups, isOfFeature));
    ReplacedRun& replaced = *backups.Add();
    replaced.set_feature(std::string(feature));
    replaced.set_run(run);
    replaced.set_state(state.SerializeAsString());
    *replaced.mutable_replaced_on() = ToTimestamp(now);
}

bool FindReplacedRun(const Player& player, std::string_view feature, std::int64_t run,
                     google::protobuf::Message& state) {
    const auto backup = std::ranges::find_if(player.replaced_runs(), IsRun(feature, run));
    return backup != player.replaced_runs().end() && state.ParseFromString(backup->state());
}

bool RestoreRun(Player& player, std::string_view feature, std::int64_t run, google::protobuf::Message& state) {
    if (!FindReplacedRun(player, feature, run, state)) return false;
    DeleteRuns(player, IsRun(feature, run));
    return true;
}

bool FindFutureRun(const Player& player, std::string_view feature, Time now, google::protobuf::Message& state) {
    const auto futureBackup = std::ranges::find_if(player.replaced_runs(), IsFutureRun(feature, now));
    return futureBackup != player.replaced_runs().end() && state.ParseFromString(futureBackup->state());
}

bool RestoreFutureRun(Player& player, std::string_view feature, Time now, google::protobuf::Message& state) {
    if (!FindFutureRun(player, feature, now, state)) return false;
    DeleteRuns(player, IsFutureRun(feature, now));
    return true;
}

} // namespace game
