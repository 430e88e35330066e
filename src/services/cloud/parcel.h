#pragma once
#include <optional>
#include <string>
#include <vector>

/// What the game and its courier write to each other through a socket.
using Parcel = std::vector<std::string>;

bool sendParcel(int socket, const Parcel& parcel);
std::optional<Parcel> receiveParcel(int socket);  ///< waits for it; none when the other side has gone
