/*
 * Fixed texts with which the client names itself and its build, shared by whoever includes them.
 */
#pragma once

#include <QLatin1String>

// What this client is.
inline constexpr QLatin1String EXE_NAME("Calvane");
inline constexpr QLatin1String gCalvaneBuild("27-S8");
inline constexpr QLatin1String gCalvaneWorkstationName("Calvane 17 Quova");
inline constexpr QLatin1String BUILD_VERSION_MAJOR("27");
