#pragma once
#include "core/audio_mgr.h"
#include "rummy/table/bus_model.h"

namespace cr {

/// Shows the players of the game on the view's heads: the own seat at place 0, the others round the table.
class GinHeadBase : public BusModel, public IGameViewHead {
public:
    void FreshHead() override;
    void HiddenRemoveBtn() override;
    std::string GetRoleId(const Node* node) const override;
    GameViewHeadInfo* GetHeadInfoByPos(int pos) const override;
    GameViewHeadInfo* GetHeadInfoById(std::string_view roleId) const override;
    void DisableAllHeadTimerAndOverTimeAudio() override;
    void SetRobotState(std::string_view roleId, bool on);

protected:
    explicit GinHeadBase(const std::vector<eMsg>& more = {});
    void OnInit(game_view& view) override;
    void OnClose() override;
    void OnMsg(eMsg id, const Extra& extra) override;
    virtual void posHead();
    virtual void FreshOtherInfo() {}
    void Place(size_t seat, size_t place);

    std::vector<GameViewHeadInfo*> mHeadInfos;  ///< the view's, by seat; none before the own seat is known

private:
    void DoTimeWarn();
    Ref<AudioSource> mTurnOverTimeAudio;
    bool isStartGame = false;
};

}  // namespace cr
