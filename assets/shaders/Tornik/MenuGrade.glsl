// A warm light over the scene behind a menu, and quieter corners, so that the screens stand out.
//@ queue 4000
//@ blend alpha
//@ cull off
//@ depth off
//@ color _BaseColor FFD9A8 0.1
//@ color _CornerColor 4A2F55 0.3

vec3 Place(vec3 position) { return position; }

#ifdef FRAGMENT
vec4 Shade()
{
    vec2 place = (gl_FragCoord.xy / Picture.xy) * 2.0 - 1.0;
    float corner = smoothstep(0.6, 1.9, dot(place, place));
    return mix(vec4(BaseColor.rgb, BaseColor.a), _CornerColor, corner);
}
#endif
