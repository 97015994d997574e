#pragma once
#include <array>
#include <functional>
#include <memory>

#include "engine/image.h"
#include "lobby/emoji_show.h"
#include "rummy/table/bus_model.h"
#include "table/card_widget.h"

namespace cr {

/// What players say, in bubbles beside their heads, until the round's result is shown; and the faces that they make.
class GameViewShowPopModel : public BusModel, public IChatPop {
public:
    /// Where the bubble of a seat opens to, and how far from the middle of the head.
    struct Seat {
        PopShowModel::eDir side;
        Vec3 offset;
    };
    explicit GameViewShowPopModel(std::vector<Seat> seats);
    void ShowPop(const gin::game::RoomChat& chat) override;

private:
    void OnInit(game_view& view) override;
    void OnMsg(eMsg, const Extra&) override { mShow_->DisableChatPop(); }
    std::optional<Vec3> GetPlace(int seat, Vec3 offset) const;
    int GetSeat(const std::string& roleId) const;  ///< on the screen; -1: none
    int GetSelfPos() const;                        ///< -1 without a seat

    const std::vector<Seat> mSeats;
    Ref<Node> mLayer_;
    std::unique_ptr<PopShowModel> mShow_;
    std::unique_ptr<EmojiShowModelSeq> mFaces;
};

/// A pulsing light over a thing on the table.
class NotifyPickCard {
public:
    void Init(Node* parent, Node* marked);
    void ShowEffect(bool show);

private:
    Ref<Node> mHookParent, mRefTr, mEffect_;
};

/// Lights up stock and pile while the player has to pick.
class GinShowPickWarn : public BusModel {
public:
    /// showDiscard: whether the pile is to be taken from; none: always.
    explicit GinShowPickWarn(std::function<bool()> showDiscard = {});

private:
    void OnInit(game_view& view) override;
    void OnMsg(eMsg id, const Extra& extra) override;

    std::array<NotifyPickCard, 2> mCards_;  ///< stock, pile
    std::function<bool()> mShowDiscard_;
};

/// When the own time runs out, the card to discard blinks.
class GinThrowCardBlink : public BusModel {
public:
    GinThrowCardBlink(std::function<bool()> mustDiscard, std::function<CardValue()> getCard);
    static void DisableBlinkCard();

private:
    void OnMsg(eMsg id, const Extra& extra) override;
    void OnClose() override { DisableBlinkCard(); }
    void ShowBlink();

    std::function<bool()> mNeedShowBlinkNum_;
    std::function<CardValue()> mGetBlinkCard_;
    bool mBeginBlink_ = false;
    static inline Ref<GinVodiMono> mBlinkCard_;
};

}  // namespace cr
