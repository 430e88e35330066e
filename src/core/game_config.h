#pragma once
#include "core/cars/ope_data.h"
#include "engine/core/curve.h"

/// Tuning of tools, cameras and driving, from "GameConfig.json". Only tests and the race's cheats change it.
struct GameConfig {
    static GameConfig& Instance();
    static float ScreenRatio;  ///< the screen's shape against the designed one; the game manager sets it

    int MaxLevel = 1;

    // New cars: the looks to draw from.
    std::vector<int> CarRustTypes{1, 2, 3, 4, 5}, CarDirtyTypes{1, 2, 3, 4, 5};

    // The repair room.
    float HoodOpenTime = 0.3f;                                            ///< seconds
    float ToolRotateCarHalfEdge = 384;                                    ///< from the screen's middle to its edge
    vec2 ToolRotateXLimitVec{-180, 180}, ToolRotateYLimitVec{-180, 180};  ///< a tool held beyond these turns the view
    float ToolRotateCarSpeed = 90;                                        ///< degrees per second
    Curve ToolRotateCarCurve;                                             ///< share of that speed, from limit to edge
    Curve DragCamCurve;                                                   ///< share of `DragCamMax`, once round the car
    float DragCamMax = 20;                                                ///< degrees by which the lens widens
    Gradient ElectricColorCurve;                                          ///< by the battery's charge

    float RentEventProbability = 0.5f;

    // Racing.
    float SteerMaxAngle = 45;  ///< degrees
    vec2 SteerBrakeLimit{-0.4f, 0.4f};
    float SteerSpeedLimit = 90, SteerSpeedFactor = 0.9f;
    float SteerAddSpeed = 1, SteerReduceSpeed = 2;  ///< input per second
    int SteerCurveIndex = 0;                        ///< which of `MoveDirCurve`
    std::vector<Curve> MoveDirCurve;
    vec2 ThrottleLimit{0.5f, 1};
    float ThrottleFactor = 2.5f;
    float HandbrakeSpeed = 60;
    vec2 HandbrakeLimit{0, 0.5f};
    float HandbrakeFactor = 5, HandbrakeReduFactor = 5;
    float BrakeFactor = 0.5f;
    float RespawnCheckTime = 0.5f, RespawnTime = 3;  ///< seconds
    float CarCollisionBounc = 0.15f;
    vec2 NosCameDisVec{0, 0.05f};
    vec2 CameDisChangeVec{3, 1.5f};

    // Nothing reads these; the file may still name them.
    int UiDragThresholdMin = 1, UiDragThresholdMax = 10;
    float RepairCamRotateSpeed = 100;
    float RustDis = 0.01f, SprayDis = 0.15f;
    bool EditorDialogDebugEnable = false;
    std::string EditorDialogCar;
    std::vector<OpeType> EditorDialogOpes;
    float AccFactor = 62, AccBase = 100;
    Curve NosCameDisCurve;
    float NosCameDisSpeed = 1;
    vec2 SpParticleEmitSpFactor{0.5f, 1};

    MEMBERS(MaxLevel, UiDragThresholdMin, UiDragThresholdMax, CarRustTypes, CarDirtyTypes, RepairCamRotateSpeed,
            HoodOpenTime, RustDis, SprayDis, ToolRotateCarHalfEdge, ToolRotateXLimitVec, ToolRotateYLimitVec,
            ToolRotateCarSpeed, ToolRotateCarCurve, DragCamCurve, DragCamMax, ElectricColorCurve, RentEventProbability,
            EditorDialogDebugEnable, EditorDialogCar, EditorDialogOpes, SteerMaxAngle, SteerBrakeLimit, SteerSpeedLimit,
            SteerSpeedFactor, SteerAddSpeed, SteerReduceSpeed, SteerCurveIndex, MoveDirCurve, ThrottleLimit,
            ThrottleFactor, HandbrakeSpeed, HandbrakeLimit, HandbrakeFactor, HandbrakeReduFactor, AccFactor, AccBase,
            BrakeFactor, RespawnCheckTime, RespawnTime, CarCollisionBounc, NosCameDisVec, NosCameDisCurve,
            NosCameDisSpeed, SpParticleEmitSpFactor, CameDisChangeVec);
};
