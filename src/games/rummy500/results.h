#pragma once
#include "core/msg_mgr.h"
#include "core/pop_page.h"
#include "engine/tween.h"

namespace gin::game {
class PersianRummyEnd;
class PersianRummySettleItem;
class Rummy500ScoreList;
}  // namespace gin::game

namespace cr {

/// The result of a round. It goes by itself, and for two leads on to the match's once that is over.
class ry500jiesuan_view : public UIBase {
public:
    void OnCreate() override;
    void OnShow(const Args& args) override;

private:
    void ShareRoom(const gin::game::PersianRummyEnd& settle);
    float Fill(Node* row, const gin::game::PersianRummySettleItem& item);  ///< seconds until its cards lie there
    Routine CountGold(std::shared_ptr<const gin::game::PersianRummyEnd> settle, float landed);
    void OnClickClose();
    bool mIsFilled = false;
};

/// The points of a match so far.
class rummy500Detail_view : public PopPage, public IMsg {
public:
    bool IsFullScreenView() const override { return false; }
    void OnCreate() override;
    void OnShow(const Args& args) override;
    void OnRelease() override;
    bool HandleMsg(int sender, eMsg id, const Extra& extra) override;

private:
    void Fill(const gin::game::Rummy500ScoreList& scores);
};

/// The end of a match: another one with the same rival, or the lobby, where time leads too.
class RummyTowJiesuanResult_view : public UIBase {
public:
    void OnCreate() override;
    void OnShow(const Args& args) override;

private:
    void PlayAgain();
    bool mIsFilled = false;
};

}  // namespace cr
