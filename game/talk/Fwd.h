/*
 * Forward declarations of the talk classes, for headers that need only pointers or references to
 * them.
 */
#pragma once

namespace Radez::QV::Talk {
class ChoicePresenter;
class DialogueHandlers;
class IEvent;
class PlaybackModes;
class PuppetController;
class StageHandlers;
class TalkEngine;
class TalkLogPresenter;
class TalkStage;
class TextBoxPresenter;
class TimelineController;
class TypewriterEffect;
}  // namespace Radez::QV::Talk
