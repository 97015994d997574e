#pragma once
#include <map>
#include <memory>
#include <string>

#include "core/singleton.h"
#include "engine/http.h"
#include "engine/routine.h"

namespace cr {

/// Fetches single files by address, each once; a failed one again when asked again.
class SingleDownLoad : public MonoSingleton<SingleDownLoad> {
public:
    enum eState { eDownloading, eSuc, eError };
    using CallBack = Delegate<void(HttpRequest&)>;

    /// The callback given last gets the answer. An address that was fetched before only runs its actions.
    void DownLoad(const std::string& address, CallBack callBack);
    void RegistDownCallBack(const std::string& address, const Action& action);  ///< counts once
    void UnregistDownCallBack(const std::string& address, const Action& action);

private:
    Routine Run(std::string address);
    void Tell(const std::string& address);

    std::map<std::string, CallBack> mDownAction_;
    std::map<std::string, eState> mDownState_;
    std::map<std::string, Event<>> mDownCallBack_;
};

}  // namespace cr
