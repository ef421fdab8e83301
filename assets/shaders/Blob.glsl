// A soft round spot on a surface, without a picture: what hovers above throws it there.
//@ queue 3000
//@ blend alpha
//@ cull off
//@ color _BaseColor FFFFFF 1
//@ color _SpotColor 2B1E33 0.6
//@ float _Core 0.15               part of it that is dark all over

vec3 Place(vec3 position) { return position; }

#ifdef FRAGMENT
vec4 Shade()
{
    float far = length(Uv.xy * 2.0 - 1.0);
    float spot = 1.0 - smoothstep(_Core, 1.0, far);
    return vec4(ThroughAir(_SpotColor.rgb * BaseColor.rgb, 1.0), spot * _SpotColor.a * BaseColor.a);
}
#endif
