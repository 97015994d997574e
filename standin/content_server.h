#pragma once
#include <string>
#include <vector>

#include "standin/doors.h"
#include "standin/kit.h"

namespace cr::standin {

/// Shows what a build published: version file and packs. The maintenance text too, if need be one of its own.
class ContentServer {
public:
    static constexpr const char* kPath = "/resources/cdn_publish/release/";

    ContentServer(Server& server, std::string folder, const Doors& doors);
    /// Of the application, configuration, resources and small changes, as the lobby tells them. Empty: none published.
    std::vector<int> GetVersions() const;

private:
    HttpReply Answer(const std::string& name) const;

    std::string mFolder;
    const Doors& mDoors;
};

}  // namespace cr::standin
