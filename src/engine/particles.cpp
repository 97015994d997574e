/*
 * Moves a set of short-lived bits and draws each as a turned quad. OnUpdate ages and moves them,
 * drops the expired and starts new ones through Burst, which can also be called on its own; Build
 * only reads what they left in State.
 */
#include "engine/engine.h"
#include "engine/renderer.h"

namespace cr {

struct Particles::State {
    struct Bit {
        Vec2 position, velocity;
        float age, angle;
    };
    std::vector<Bit> bits;
    float due = 0;  ///< bits that should have started by now, the fraction too
    bool playing = false;
};

Particles::Particles() : mState(std::make_unique<State>()) {
    mTakesTouches = false;
}

// Settings are copied by hand, so a new one must be added here as well. The copy gets its own
// State and takes over only whether it plays, not the bits in flight.
Particles::Particles(const Particles& o)
    : Graphic(o),
      sprite(o.sprite),
      rate(o.rate),
      most(o.most),
      life(o.life),
      speed(o.speed),
      spread(o.spread),
      gravity(o.gravity),
      size(o.size),
      spin(o.spin),
      from(o.from),
      to(o.to),
      mState(std::make_unique<State>()) {
    mState->playing = o.mState->playing;
}

// Defined here because the unique_ptr needs the complete State to delete it.
Particles::~Particles() = default;

void Particles::Burst(int count) {
    auto& bits = mState->bits;
    auto chance = [] { return std::uniform_real_distribution<float>(0, 1)(Engine::Get().GetRandom()); };
    for (; count > 0 && static_cast<int>(bits.size()) < most; --count) {
        // Around straight up.
        const float angle = glm::radians((chance() - .5f) * spread);
        // Between 60 and 100 percent of speed. With a spread of 30 the angle lies within 15
        // degrees either side, and sine for x with cosine for y makes 0 point up.
        const float way = speed * (.6f + .4f * chance());
        bits.push_back({Vec2(0), Vec2(std::sin(angle), std::cos(angle)) * way, 0, chance() * 360});
    }
    SetDirty();
}

void Particles::Play() {
    mState->playing = true;
}

void Particles::Stop() {
    mState->playing = false;
}

void Particles::OnUpdate() {
    State& s = *mState;
    const float delta = Engine::Get().GetDeltaTime();
    // The frame that drops the last bit still gets to SetDirty below, so the picture is cleared
    // before this rests.
    if (s.bits.empty() && !s.playing) return;
    for (auto& b : s.bits) {
        b.age += delta;
        b.velocity.y -= gravity * delta;
        b.position += b.velocity * delta;
        b.angle += spin * delta;
    }
    // Comes before Burst, so that expired bits make room under most.
    std::erase_if(s.bits, [this](const State::Bit& b) { return b.age >= life; });
    if (s.playing) {
        // The fraction carries over: at rate 20 and 1/30 s, .67 is due after one frame and 1.33
        // after two, which starts one and keeps .33. The cap limits what a long frame can pile up.
        s.due = std::min(s.due + static_cast<float>(rate) * delta, static_cast<float>(most));
        const int whole = static_cast<int>(s.due);
        s.due -= static_cast<float>(whole);
        Burst(whole);
    }
    SetDirty();
}

void Particles::Build(Mesh& mesh) {
    const Rect uv = sprite ? sprite->uv : Rect{0, 0, 1, 1};
    for (auto& b : mState->bits) {
        const float t = life > 0 ? b.age / life : 1;
        const Color c{glm::mix(from.r, to.r, t), glm::mix(from.g, to.g, t), glm::mix(from.b, to.b, t),
                      glm::mix(from.a, to.a, t)};
        const float angle = glm::radians(b.angle);
        // x and y are half the size along the bit's own turned axes, so p plus or minus both gives
        // the four corners.
        const Vec2 x = Vec2(std::cos(angle), std::sin(angle)) * (size / 2), y(-x.y, x.x);
        const Vec2 p = b.position;
        mesh.AddQuad({{p - x - y, 0}, {p - x + y, 0}, {p + x + y, 0}, {p + x - y, 0}}, uv, c * mColor);
    }
}

}  // namespace cr
