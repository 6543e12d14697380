#include "match/board/EndTurnScoreFlyup.h"

#include "app/util/Culture.h"
#include "platform/motion/Move.h"
#include "platform/motion/TweenSequence.h"
#include "platform/scene/Assets.h"

namespace client {

using namespace platform;

namespace {

constexpr float TextFloatOffset = 50;
constexpr double TextFloatDur = .8, TextFadeDur = .4, TextMoveDur = .6, MultScaleDur = .25;

} // namespace

void EndTurnScoreFlyup::Describe(Description& d) {
    d.Bind<&EndTurnScoreFlyup::container, &EndTurnScoreFlyup::scoreLabel, &EndTurnScoreFlyup::scoreShineLabel>();
}

EndTurnScoreFlyup& EndTurnScoreFlyup::Create(Node& layer, Vec3 place, TurnPace& pace) {
    auto& flyup = *Assets::Get().Create("UI/Match/ScoreFlyup", &layer)->Get<EndTurnScoreFlyup>();
    flyup.node->SetWorldPosition(place);
    flyup.pace = pace;
    flyup.container->opacity = 0;
    return flyup;
}

Task<void> EndTurnScoreFlyup::Play(Points points, Ref<Node> marker) {
    const std::string amount = fmt::format("+{}", points.Score);
    const bool isMultiplier = points.Type == Multiplier;
    const std::string text = isMultiplier ? FormatFactor(points.Mult) : amount + (points.Type == Bonus ? "!" : "");
    scoreLabel->SetText(text);
    scoreShineLabel->SetText(text);
    if (points.Type == Letter) node->SetScale(.7f); // smaller, because several rise at once between the cells
    co_await pace->Pause(int(points.StartDelay.count() * 1000));
    if (points.Type == Summary) co_return co_await PlayTextFloatIn();

    co_await PlayTextFloatUp(points.Type == Word);
    if (isMultiplier) co_await ReplaceFactorWithPoints(amount);
    if (points.Type == PerfectTurn) co_await pace->Pause(200);
    co_await PlayMoveToMarker(std::move(marker), points.Type != PerfectTurn);
    Destroy(node);
}

Task<void> EndTurnScoreFlyup::PlayTextFloatUp(bool withShine) {
    Node& body = *container->node;
    FadeTo(*container, 1, {pace->Duration(TextFadeDur)});
    if (withShine)
        TweenSequence()
            .Pause(pace->Duration(TextFadeDur))
            .Then(FadeTo(*scoreShineLabel, 1, {pace->Duration(TextFadeDur / 2)}))
            .Then(FadeTo(*scoreShineLabel, 0, {pace->Duration(TextFadeDur / 2)}))
            .Start();
    body.SetAnchoredPosition({0, -TextFloatOffset});
    co_await MoveYTo(body, TextFloatOffset, {pace->Duration(TextFloatDur), Ease::OutCubic});
}

Task<void> EndTurnScoreFlyup::PlayTextFloatIn() {
    Node& body = *container->node;
    FadeTo(*container, 1, {pace->Duration(TextFadeDur)});
    body.SetScale(.5f);
    co_await ScaleTo(body, 1, {pace->Duration(.5), Ease::OutBack});
    co_await ScaleTo(body, 1.1f, {pace->Duration(TextFloatDur)});
}

Task<void> EndTurnScoreFlyup::ReplaceFactorWithPoints(std::string text) {
    co_await ScaleTo(*scoreLabel->node, 1.2f, {pace->Duration(MultScaleDur)});
    scoreLabel->SetText(std::move(text));
    co_await ScaleTo(*scoreLabel->node, 1, {pace->Duration(MultScaleDur)});
    co_await pace->Pause(300);
}

Task<void> EndTurnScoreFlyup::PlayMoveToMarker(Ref<Node> marker, bool easeYIn) {
    if (!marker) co_return;
    Node& body = *container->node;
    const Seconds duration = pace->Duration(TextMoveDur);
    const Vec3 start = body.WorldPosition(), end = marker->WorldPosition();
    const auto sharedProgress = std::make_shared<float>(0.f);
    ScaleTo(body, .4f, {duration});
    co_await TweenValue(
        body, [sharedProgress] { return *sharedProgress; },
        [sharedProgress, &body, start, end, easeYIn](float progress) {
            *sharedProgress = progress;
            const float easedProgress = progress * progress * progress;
            body.SetWorldPosition({std::lerp(start.x, end.x, easeYIn ? progress : easedProgress),
                                   std::lerp(start.y, end.y, easeYIn ? easedProgress : progress), start.z});
        },
        1.f, {duration, Ease::Linear});
}

} // namespace client
