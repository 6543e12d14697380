#include "state/ReplacedRuns.h"

namespace game {

namespace {

constexpr int maxPerFeature = 2;

auto IsRun(std::string_view feature, std::int64_t run) {
    return [=](const ReplacedRun& old) { return old.feature() == feature && old.run() == run; };
}

auto IsFromAhead(std::string_view feature, Time now) {
    return [=](const ReplacedRun& old) { return old.feature() == feature && ToTime(old.replaced_on()) > now; };
}

void Forget(Player& player, const std::function<bool(const ReplacedRun&)>& which) {
    auto& all = *player.mutable_replaced_runs();
    all.erase(std::remove_if(all.begin(), all.end(), which), all.end());
}

} // namespace

void BackUpRun(Player& player, std::string_view feature, std::int64_t run, const google::protobuf::Message& state,
               Time now) {
    Forget(player, IsRun(feature, run));
    auto& all = *player.mutable_replaced_runs();
    const auto isSame = [feature](const ReplacedRun& old) { return old.feature() == feature; };
    if (std::ranges::count_if(all, isSame) >= maxPerFeature) all.erase(std::ranges::find_if(all, isSame));
    ReplacedRun& replaced = *all.Add();
    replaced.set_feature(std::string(feature));
    replaced.set_run(run);
    replaced.set_state(state.SerializeAsString());
    *replaced.mutable_replaced_on() = ToTimestamp(now);
}

bool FindReplacedRun(const Player& player, std::string_view feature, std::int64_t run,
                     google::protobuf::Message& state) {
    const auto found = std::ranges::find_if(player.replaced_runs(), IsRun(feature, run));
    return found != player.replaced_runs().end() && state.ParseFromString(found->state());
}

bool RestoreRun(Player& player, std::string_view feature, std::int64_t run, google::protobuf::Message& state) {
    if (!FindReplacedRun(player, feature, run, state)) return false;
    Forget(player, IsRun(feature, run));
    return true;
}

bool FindFromAhead(const Player& player, std::string_view feature, Time now, google::protobuf::Message& state) {
    const auto first = std::ranges::find_if(player.replaced_runs(), IsFromAhead(feature, now));
    return first != player.replaced_runs().end() && state.ParseFromString(first->state());
}

bool TakeBackFromAhead(Player& player, std::string_view feature, Time now, google::protobuf::Message& state) {
    if (!FindFromAhead(player, feature, now, state)) return false;
    Forget(player, IsFromAhead(feature, now));
    return true;
}

} // namespace game
