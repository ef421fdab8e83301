// What the game sets for everything that is drawn.
//@ keyword TORNIK_LITE                 for the weakest devices: without the finer things
//@ keyword LAMPS                       the scene has point lights
//@ float _TornikDim 0                    how dark the world is while an ability plays; runners and effects stay bright
//@ float _TornikDusk 0                   0 day .. 1 dusk: the world dims, windows and lamps light up
//@ color _TornikEnvTint FFFFFF 0         tint of the world, alpha is how much
//@ color _TornikSnow FFFFFF 0            what lies on all that faces up, alpha is how much
//@ vector _TornikEdgeFade 0 0 0 0        metres to both sides of the camera between which the world fades out; none at 0
//@ vector _TornikAtmoColor 1 1 1 0       tint of the whole picture, w is how much
//@ float _TornikAtmoMode 0               the element behind it, 1..10; 11 the hourglass
//@ float _TornikAtmoContrast 0           1 keeps light and dark apart under that tint
//@ vector _TornikGround 1 1 1 0          tint of the course, w is how much
//@ float _TornikGroundMode 0             1 wet, 2 embers, 3 mist, 4 flicker
//@ float _TornikGroundNear 0             how much of it reaches the ground beside the course
//@ float _TornikTrackT 0                 where along the course the camera is, 0..1
//@ feature WEATHER _TornikEnvTint _TornikSnow _TornikEdgeFade
