#pragma once
#include "rummy/table/hand_look.h"

namespace cr {

/// The own hand at a 13-card table.
class Gin13ViewHandleModel : public HandLook {
public:
    Gin13ViewHandleModel() : HandLook(eMsg::eCalcedGin13Groups, {eMsg::eDeclaringTime}) {}

private:
    void OnMsg(eMsg id, const Extra& extra) override;
    void FreshGroupCol() override;
    void ShowGin() override;
    int GetPoints() const override;
    bool MayClickPile() const override;
    void ShowFailDeclaring();
};

/// Keeps the group bars in step, where the table has them.
class Gin13CardGroupFunctionModel : public CardGroupFunctionModel {
public:
    void Close() override;
    void PickCard(const GinVodiData& card) override;
    void ForceDiscardCard(const GinVodiData& card) override;
    void DestoryAll() override;
};

}  // namespace cr
