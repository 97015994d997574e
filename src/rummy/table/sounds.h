#pragma once
#include <functional>
#include <memory>

#include "core/audio_mgr.h"
#include "rummy/table/bus_model.h"

namespace cr {

/// Praises the player when the hand gets better. What is worth a sound is up to its parts, asked in their order.
class HandleCardSound : public BusModel {
public:
    struct ISoundComp {
        virtual ~ISoundComp() = default;
        /// The hand was grouped anew, or a card has left it. True: the others need not hear of it.
        virtual bool HandleMsg(eMsg id, const HandleCardSound& sound) = 0;
        /// After a discard: the sound that it deserves, or 0.
        virtual int GetSoundsKey() const { return 0; }
    };
    using Parts = std::vector<std::unique_ptr<ISoundComp>>;
    explicit HandleCardSound(Parts parts);

    void Play(int sound) const;  ///< not over another

private:
    void OnInit(game_view& view) override;
    void OnClose() override;
    void OnMsg(eMsg id, const Extra& extra) override;

    Parts mCamp_;
    Ref<AudioSource> mAudio_;
};

/// The hand can be declared.
class GinGenSounds : public HandleCardSound::ISoundComp {
public:
    explicit GinGenSounds(std::function<bool()> isGen) : mGetIsGen(std::move(isGen)) {}
    bool HandleMsg(eMsg id, const HandleCardSound& sound) override;

private:
    std::function<bool()> mGetIsGen;
};

/// A discard has saved many points.
class GinPointSounds : public HandleCardSound::ISoundComp {
public:
    explicit GinPointSounds(std::function<int()> getPoints, int exceed20Sound = eSound::eFarFewerPoints)
        : mGetInvalideNumber(std::move(getPoints)), mExced20Sound_(exceed20Sound) {}
    bool HandleMsg(eMsg id, const HandleCardSound& sound) override;
    int GetSoundsKey() const override { return sub >= 20 ? mExced20Sound_ : sub > 9 ? eSound::eFewerPoints : 0; }

private:
    std::function<int()> mGetInvalideNumber;
    const int mExced20Sound_;
    int point = -1, sub = 0;
};

}  // namespace cr
