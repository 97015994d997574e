#pragma once
#include "rummy/table/game_view.h"

namespace cr {

/// A knock on the table top sounds like one.
class GinKnockTable : public IGameViewFunctionModel {
public:
    void Init(game_view& view) override;
    void Close() override;
};

/// In the middle of a 10-card table: whether it is played for gin only, or with knocking.
class GinKikeInfoShowModel : public IGameViewFunctionModel, public IGameCenter {
public:
    explicit GinKikeInfoShowModel(std::function<bool()> isGinAndKike) : mIsGinAndKike(std::move(isGinAndKike)) {}
    void Init(game_view&) override {}
    void Close() override {}
    void InitCenter(game_view& view) override;
    void Show() override;
    void Hide() override;
    Node* GetPrint() const override { return mGinKikeInfo.Get(); }

private:
    std::function<bool()> mIsGinAndKike;
    Ref<Node> mGinKikeInfo, mRule;
    Ref<Image> mShadowImg;
};

}  // namespace cr
