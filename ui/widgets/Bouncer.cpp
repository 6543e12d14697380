#include "ui/widgets/Bouncer.h"

#include "platform/core/Log.h"
#include "platform/motion/Move.h"
#include "platform/motion/TweenSequence.h"

namespace client {

void Bouncer::Describe(platform::Description& d) {
    d.Bind<&Bouncer::Duration>();
    d.Optional<&Bouncer::Target, &Bouncer::Bouncee, &Bouncer::AutoPlay, &Bouncer::ToEase, &Bouncer::BackEase>();
}

void Bouncer::OnLateFrame() {
    if (std::exchange(wasJustEnabled, false) && AutoPlay) Play();
}

void Bouncer::SetOrigin() { origin = GetMovedNode().LocalPosition(); }

platform::Vec3 Bouncer::Origin() {
    if (!origin) SetOrigin();
    return *origin;
}

void Bouncer::Play() {
    if (IsPlaying()) return;
    if (!Target) return logger.Error("bouncer had no target to bounce to");
    platform::Node& moved = GetMovedNode();
    const platform::Vec3 originPosition = Origin();
    const auto intoParent = moved.Parent() ? moved.Parent()->ToWorld().Inverse() : platform::Transform();
    if (!intoParent) return; // there is no inverse transform, since the parent's scale is 0
    const platform::Seconds length(Duration);
    movement = platform::TweenSequence()
                   .Then(MoveLocallyTo(moved, (*intoParent)(Target->WorldPosition()), {length, ToEase}))
                   .Then(MoveLocallyTo(moved, originPosition, {length, BackEase}))
                   .Start(platform::LoopWhileInUse);
}

void Bouncer::Stop() {
    movement.Stop();
    Reset();
}

void Bouncer::Reset() { GetMovedNode().SetLocalPosition(Origin()); }

} // namespace client
