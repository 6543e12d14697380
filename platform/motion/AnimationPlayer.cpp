#include "platform/motion/AnimationPlayer.h"

#include "platform/core/Log.h"
#include "platform/scene/Description.h"

namespace platform {

class AnimationPlayer::ClipMotion : public Motion {
public:
    ClipMotion(AnimationPlayer& player, std::shared_ptr<const ClipSet> set, const Clip& clip)
        : player(player), set(std::move(set)), clip(clip) {
        for (const ClipTrack& track : clip.tracks)
            nodes.emplace_back(track.node.empty() ? player.node.Get() : player.node->Find(track.node));
    }
    void Apply(double progress, const Curve&) override {
        const double now = progress * clip.length;
        for (size_t i = 0; i < nodes.size(); ++i)
            if (nodes[i]) clip.tracks[i].set(*nodes[i], clip.tracks[i].ValueAt(now));
        while (nextEvent < clip.events.size() && (progress >= 1 || clip.events[nextEvent].time <= now))
            player.HandleEvent(clip.events[nextEvent++].text);
    }
    void Restart() override { nextEvent = 0; }

private:
    AnimationPlayer& player;
    const std::shared_ptr<const ClipSet> set; // keeps `clip` alive
    const Clip& clip;
    std::vector<Ref<Node>> nodes;
    size_t nextEvent = 0;
};

void AnimationPlayer::Describe(Description& d) {
    d.Optional<&AnimationPlayer::clips, &AnimationPlayer::endEvent, &AnimationPlayer::speed>();
    d.Event<&AnimationPlayer::event>("event");
}

void AnimationPlayer::OnEnabled() {
    if (clips.empty()) return;
    const std::string start = ClipSet::Load(clips)->start;
    if (!start.empty()) Play(start);
}

const Clip* AnimationPlayer::FindClip(std::string_view state) const {
    if (clips.empty()) return nullptr;
    const auto set = ClipSet::Load(clips);
    const auto found = set->clips.find(state);
    return found == set->clips.end() ? nullptr : &found->second;
}

void AnimationPlayer::Play(std::string_view state) {
    Stop();
    const Clip* clip = FindClip(state);
    if (!clip) logger.Error("No state '{}' in the clips '{}' of {}", state, clips, node->Path());
    if (!clip || clip->length <= 0) {
        playing = CallAfter(Seconds(1e-3), [self = Ref(this)] { // runs in the next frame
            if (self) self->HandleEvent(self->endEvent);
        });
        return;
    }
    playing = Tween(this, std::make_unique<ClipMotion>(*this, ClipSet::Load(clips), *clip),
                    {.length = Seconds(clip->length / std::max(.01f, speed)),
                     .ease = Ease::Linear,
                     .loops = clip->loops ? Endless : 1});
    if (clip->events.empty() && !clip->loops) playing.OnComplete([this] { HandleEvent(endEvent); });
}

void AnimationPlayer::HandleEvent(const std::string& text) {
    if (!text.empty())
        for (const Node* at = node.Get(); at; at = at->Parent())
            for (Component* component : at->Components())
                if (const Operation* operation = component->Type().GetDescription().FindOperation(text))
                    return MainLoop::Get().RunGuarded("an animation event", [&] { operation->call(*component, {}); });
    event(text);
}

} // namespace platform
