#pragma once
#include "rummy/table/hand_look.h"

namespace cr {

/// The own hand at a 10-card table.
class Gin10ViewHandleModel : public HandLook {
public:
    Gin10ViewHandleModel() : HandLook(eMsg::eCalcedGin10Groups, {eMsg::eGameDeclarCallBack}) {}

private:
    void OnMsg(eMsg id, const Extra& extra) override;
    void FreshGroupCol() override;
    void ShowGin() override;
    int GetPoints() const override;
};

}  // namespace cr
